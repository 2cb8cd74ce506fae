#include "kits/imaging/codecs.h"

// MacPaint: always the same size, after a header that only the old program needs.

constexpr int width = mac_paint_size.cx, height = mac_paint_size.cy, row_size = width / 8;
constexpr size_t header_size = 512, wrapping_size = 128;

DecodedPicture read_mac_paint(FileBytes file)
{
    ByteReader from(file);
    const bool is_wrapped = file.size() > 69 && begins_with(file.subspan(65), "PNTG");  // by MacBinary
    from.skip(header_size + (is_wrapped ? wrapping_size : 0));
    const Bytes rows = unpack_packbits(from, size_t{row_size} * height);
    return {from.failed() ? Dib() : dib_of_black_bits(width, height, rows, row_size), 1, run_lengths};
}

Bytes write_mac_paint(const Dib& dib)
{
    ByteWriter file;
    put_words(file, {0, 2});
    file.zeros(header_size - file.size());
    for (int y = 0; y < height; y++)
        file.bytes(packbits(black_bits(dib, y)));
    return file.take();
}
