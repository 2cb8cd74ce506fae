#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"

// Truevision pictures: indexed, coloured or grey pixels, plain or in run lengths, from any corner.

enum TargaKind { with_table = 1, colored = 2, grey = 3, targa_runs = 8 };
constexpr int from_top = 0x20, from_right = 0x10;

static uint32_t read_pixel(ByteReader& from, int bits)
{
    switch (bits) {
    case 8:
        return from.u8();
    case 15:
    case 16:
        return value_of_555(from.u16());
    }
    const uint32_t blue = from.u8(), green = from.u8(), red = from.u8(), alpha = bits == 32 ? from.u8() : 0;
    return alpha << 24 | red << 16 | green << 8 | blue;
}

DecodedPicture read_targa(FileBytes file)
{
    ByteReader from(file);
    const int text_size = from.u8(), has_table = from.u8(), kind = from.u8();
    const int first_color = from.u16(), color_count = from.u16(), color_bits = from.u8();
    from.skip(4);
    const int width = from.u16(), height = from.u16(), bits = from.u8(), corner = from.u8();
    from.skip(text_size);
    const int content = kind & ~targa_runs;
    const auto is_color_depth = [](int depth) { return depth == 15 || depth == 16 || depth == 24 || depth == 32; };
    const bool known = content == colored ? is_color_depth(bits)
                                          : bits == 8 && (content == grey || (content == with_table && has_table == 1));
    if (from.failed() || !known || (has_table && !is_color_depth(color_bits)) || first_color + color_count > 65536)
        return {};
    std::vector<RGBQUAD> colors(content == with_table ? first_color : 0);
    for (int i = 0; i < (has_table ? color_count : 0); i++)
        colors.push_back(rgb_quad(read_pixel(from, color_bits)));

    const bool has_runs = kind & targa_runs;
    constexpr int longest_run = 128;
    if (static_cast<size_t>(width) * height / (has_runs ? longest_run : 1) > from.left())
        return {};
    DibDraft draft(width, height,
                   content != colored ? 8
                   : bits == 32       ? 32
                                      : 24,
                   content == with_table ? colors : std::vector<RGBQUAD>());
    int left = 0;
    bool repeated = false;
    uint32_t value = 0;
    for (int i = 0; draft && i < height; i++)
        for (int x = 0; x < width; x++) {
            const bool starts_run = has_runs && !left;
            if (starts_run) {
                const int run = from.u8();
                repeated = run & 0x80;
                left = (run & 0x7F) + 1;
            }
            if (starts_run || !repeated)
                value = read_pixel(from, bits);
            if (from.failed())
                return {};
            left--;
            const int seen_x = corner & from_right ? width - 1 - x : x, y = corner & from_top ? i : height - 1 - i;
            draft.set(seen_x, y, value);
            if (bits == 32)
                draft.row(y)[seen_x * 4 + 3] = static_cast<uint8_t>(value >> 24);
        }
    lay_on_white(draft);
    return {draft.finish(), bits, has_runs ? run_lengths : not_compressed};
}

Bytes write_targa(const Dib& dib, bool with_16_bits)
{
    const int bits = with_16_bits ? 16 : dib.bits_per_pixel();
    const bool indexed = bits == 8;
    ByteWriter file;
    file.u8(0);
    file.u8(indexed);
    file.u8(indexed ? with_table : colored);
    file.u16(0);
    file.u16(indexed ? 256 : 0);
    file.u8(indexed ? 24 : 0);
    file.u32(0);
    file.u16(static_cast<uint16_t>(dib.width()));
    file.u16(static_cast<uint16_t>(dib.height()));
    file.u8(static_cast<uint8_t>(bits));
    file.u8(from_top | (bits == 32 ? 8 : 0));
    const auto put_color = [&file](uint32_t value) {
        for (int shift : {0, 8, 16})
            file.u8(static_cast<uint8_t>(value >> shift));
    };
    for (const RGBQUAD& color : dib.colors())
        put_color(rgb_value(color));
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++) {
            const uint32_t value = dib.value(x, y);
            if (indexed) {
                file.u8(static_cast<uint8_t>(value));
            } else if (bits == 16) {
                file.u16(rgb_555(value));
            } else {
                put_color(value);
                if (bits == 32)
                    file.u8(255);
            }
        }
    return file.take();
}
