#include <algorithm>

#include "kits/imaging/codecs.h"
#include "support/files.h"
#include "support/paths.h"

// Pictures of Dr. Halo: rows in runs of bytes. Their colours stand in a file of its own, without which they are greys.

static std::vector<RGBQUAD> read_colors(FileBytes file)
{
    constexpr size_t kind_at = 6, highest_at = 12, colors_at = 40, color_size = 6, block_size = 512;
    constexpr int for_any_screen = 10;
    ByteReader from(file);
    from.skip(kind_at);
    if (!begins_with(file, "AH") || from.u8() != for_any_screen)
        return {};
    from.seek(highest_at);
    const int last = from.u16(), most[] = {from.u16(), from.u16(), from.u16()};
    std::vector<RGBQUAD> colors;
    from.seek(colors_at);
    for (int i = 0; i <= std::min(last, 255); i++) {
        if (const size_t left = block_size - from.position() % block_size; left < color_size)
            from.skip(left);  // no colour lies in two blocks
        uint32_t value = 0;
        for (const int highest : most)
            value = value << 8 | std::min(from.u16() * 255 / std::max(highest, 1), 255);
        colors.push_back(rgb_quad(value));
    }
    return from.failed() ? std::vector<RGBQUAD>() : colors;
}

DecodedPicture read_halo(FileBytes file, const std::string& path)
{
    const std::vector<RGBQUAD> colors = read_colors(read_file(app_set_extension(path, ".pal")).value_or(Bytes()));
    ByteReader from(file);
    const int width = from.u16(), height = from.u16();
    from.skip(2);
    constexpr int longest_run = 127;
    if (!width || !height || static_cast<size_t>(width) * height / longest_run > file.size())
        return {};
    DibDraft draft(width, height, 8, colors);
    for (int y = 0; draft && y < height; y++) {
        ByteReader row(from.bytes(from.u16()));
        for (int x = 0; x < width && row.left();) {
            const int code = row.u8(), count = code & 0x7F;
            if (!count)
                break;
            int value = code & 0x80 ? row.u8() : 0;
            for (int i = 0; i < count; i++, x++) {
                if (!(code & 0x80))
                    value = row.u8();
                if (x < width)
                    draft.set(x, y, value);
            }
        }
        if (from.failed())
            return {};
    }
    return {draft.finish(), 8, run_lengths};
}
