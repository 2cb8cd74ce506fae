#include <algorithm>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"

// Icons and cursors: bitmaps in several sizes, each with a mask, or PNG pictures.

bool is_icon(FileBytes file)
{
    return file.size() > 6 && (begins_with(file, {"\0\0\1\0", 4}) || begins_with(file, {"\0\0\2\0", 4})) && file[4];
}

// The largest of the pictures in an icon file, and of equal ones that with most colours
static FileBytes best_icon(FileBytes file)
{
    ByteReader directory(file);
    directory.skip(4);
    const size_t count = directory.u16();
    FileBytes best;
    int best_size = 0;
    for (size_t i = 0; i < count && !directory.failed(); i++) {
        const int width = directory.u8();
        directory.skip(7);
        const uint32_t size = directory.u32(), at = directory.u32();
        if (directory.failed() || at >= file.size() || size > file.size() - at)
            continue;
        const int real_width = width ? width : 256;
        if (real_width > best_size || (real_width == best_size && size > best.size())) {
            best = file.subspan(at, size);
            best_size = real_width;
        }
    }
    return best;
}

// Behind the colours of an icon lies a mask of what is transparent.
static Dib unmasked(const Dib& icon, FileBytes mask)
{
    DibDraft draft(icon.width(), icon.height(), 32);
    const size_t mask_row = dib_row_size(icon.width(), 1);
    for (int y = 0; draft && y < icon.height(); y++)
        for (int x = 0; x < icon.width(); x++) {
            const bool masked = mask[(icon.height() - 1 - y) * mask_row + x / 8] >> (7 - x % 8) & 1;
            draft.set(x, y, rgb_value(icon.color(x, y)));
            if (masked)
                draft.row(y)[x * 4 + 3] = 0;
        }
    lay_on_white(draft);
    return draft.finish();
}

DecodedPicture read_icon(FileBytes file)
{
    const FileBytes icon = best_icon(file);
    if (is_system_picture(icon))
        return read_system_picture(icon);
    if (icon.size() < sizeof(BITMAPINFOHEADER))
        return {};
    Bytes halved(icon.begin(), icon.end());  // its height counts the mask too
    ByteReader header(icon);
    header.skip(8);
    const int32_t height = header.i32() / 2;
    std::copy_n(reinterpret_cast<const uint8_t*>(&height), 4, halved.begin() + 8);
    const Dib dib = dib_from_packed(halved);
    const size_t mask_size = dib ? dib_row_size(dib.width(), 1) * dib.height() : 0;
    if (!dib || mask_size > icon.size())
        return {};
    return {unmasked(dib, icon.last(mask_size)), dib.bits_per_pixel(), not_compressed};
}
