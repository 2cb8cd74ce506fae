#include "kits/imaging/codecs.h"

// Pictures of Dr. Halo: rows in runs of bytes. Their colours stand in a file of its own, without which they are greys.

DecodedPicture read_halo(FileBytes file)
{
    ByteReader from(file);
    const int width = from.u16(), height = from.u16();
    from.skip(2);
    constexpr int longest_run = 127;
    if (!width || !height || static_cast<size_t>(width) * height / longest_run > file.size())
        return {};
    DibDraft draft(width, height, 8);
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
