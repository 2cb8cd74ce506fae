#include <algorithm>
#include <cctype>

#include "kits/imaging/codecs.h"

// The portable formats PBM, PGM and PPM, as text and as bytes.

bool is_portable(FileBytes file)
{
    return file.size() > 2 && file[0] == 'P' && file[1] >= '1' && file[1] <= '6' && std::isspace(file[2]);
}

static void skip_blanks(ByteReader& from, FileBytes file)
{
    while (from.left()) {
        const uint8_t next = file[from.position()];
        if (next == '#')
            while (from.left() && from.u8() != '\n') {
            }
        else if (std::isspace(next))
            from.skip(1);
        else
            return;
    }
}

static uint32_t read_number(ByteReader& from, FileBytes file, int most_digits = 6)
{
    skip_blanks(from, file);
    uint32_t value = 0;
    int digits = 0;
    while (from.left() && digits < most_digits && std::isdigit(file[from.position()])) {
        value = value * 10 + (from.u8() - '0');
        digits++;
    }
    if (!digits)
        from.fail();
    return value;
}

DecodedPicture read_portable(FileBytes file)
{
    ByteReader from(file);
    from.skip(1);
    const int kind = from.u8() - '0', content = (kind - 1) % 3;  // 0 bits, 1 greys, 2 colours
    const bool as_text = kind <= 3;
    const uint32_t width = read_number(from, file), height = read_number(from, file);
    const uint32_t most = content ? read_number(from, file) : 1;
    from.skip(1);
    const size_t row_bytes = content ? width * (content == 2 ? 3 : 1) * size_t{most > 255 ? 2u : 1u} : (width + 7) / 8;
    if (from.failed() || !most || most > 65535 || row_bytes * height > from.left() * (as_text ? 8 : 1))
        return {};
    constexpr int depths[] = {1, 8, 24};
    DibDraft draft(width, height, depths[content]);
    const auto channel = [&]() -> uint32_t {
        uint32_t value = as_text ? read_number(from, file) : from.u8();
        if (!as_text && most > 255)
            value = value << 8 | from.u8();
        return std::min(value, most) * 255 / most;
    };
    const auto pixel = [&]() -> uint32_t {
        if (!content)
            return 1 - read_number(from, file, 1);
        const uint32_t first = channel();
        if (content == 1)
            return first;
        const uint32_t green = channel();
        return first << 16 | green << 8 | channel();
    };
    for (uint32_t y = 0; draft && y < height; y++) {
        if (!content && !as_text)
            std::ranges::transform(from.bytes(row_bytes), draft.row(y), [](uint8_t bits) { return ~bits; });
        else
            for (uint32_t x = 0; x < width; x++)
                draft.set(x, y, pixel());
        if (from.failed())
            return {};
    }
    return {draft.finish(), depths[content], not_compressed};
}
