#include <algorithm>

#include "kits/imaging/codecs.h"

// Pictures of the Macintosh (PICT, version 2) are lists of drawing calls. Those that hold a bitmap are read; a drawing
// is not.

using namespace std::string_view_literals;
constexpr size_t header_size = 512;  // for the program that wrote the file
constexpr size_t version_at = header_size + 10;
constexpr std::string_view version_2 = "\x00\x11\x02\xFF"sv;
enum PictCode {
    clip_code = 0x01,
    plain_code = 0x90,  // and the next with a region, as of each kind of bitmap
    packed_code = 0x98,
    colored_code = 0x9A,
    short_note_code = 0xA0,
    long_note_code = 0xA1,
    end_code = 0xFF,
    header_code = 0x0C00
};
constexpr int has_colors = 0x8000, copy_mode = 0, dots_per_inch = 72;
constexpr size_t unpacked_below = 8, long_rows_above = 250;

bool is_pict(FileBytes file) { return file.size() > version_at && begins_with(file.subspan(version_at), version_2); }

struct PictBitmap {
    size_t row_size = 0;
    int width = 0, height = 0, bits = 1, packing = 0, planes = 1;
    std::vector<RGBQUAD> colors;
};

static PictBitmap read_bitmap_header(ByteReader& from, int code)
{
    PictBitmap bitmap;
    if (code >= colored_code)
        from.skip(4);
    const int size = big_endian(from, 2), top = big_endian(from, 2), left = big_endian(from, 2);
    bitmap.height = big_endian(from, 2) - top;
    bitmap.width = big_endian(from, 2) - left;
    bitmap.row_size = size & (has_colors - 1);
    if (size & has_colors) {
        from.skip(2);
        bitmap.packing = big_endian(from, 2);
        from.skip(14);
        bitmap.bits = big_endian(from, 2);
        bitmap.planes = big_endian(from, 2);
        from.skip(14);
    }
    if ((size & has_colors) && code < colored_code) {
        from.skip(6);
        for (int left_over = big_endian(from, 2) + 1; left_over && !from.failed(); left_over--) {
            from.skip(2);
            RGBQUAD color = {};
            for (BYTE* channel : {&color.rgbRed, &color.rgbGreen, &color.rgbBlue})
                *channel = static_cast<BYTE>(big_endian(from, 2) >> 8);
            bitmap.colors.push_back(color);
        }
    }
    from.skip(8 + 8 + 2);  // from where to where, and how
    return bitmap;
}

static Dib read_rows(ByteReader& from, const PictBitmap& bitmap)
{
    const int bits = bitmap.bits;
    const bool is_colored = bits == 32 && bitmap.packing == 4 && (bitmap.planes == 3 || bitmap.planes == 4);
    const size_t used =
        is_colored ? size_t{1} * bitmap.width * bitmap.planes : (size_t{1} * bitmap.width * bits + 7) / 8;
    constexpr size_t shortest_row = 2;
    if (from.failed() || (!is_colored && bits != 1 && bits != 4 && bits != 8) || bitmap.width < 1 ||
        bitmap.height < 1 || bitmap.row_size < (is_colored ? 0 : used) ||
        from.left() / shortest_row < static_cast<size_t>(bitmap.height))
        return {};
    const RGBQUAD white_and_black[] = {rgb_quad(0xFFFFFF), rgb_quad(0)};
    DibDraft draft(bitmap.width, bitmap.height, is_colored ? 24 : bits,
                   bitmap.colors.empty() && bits == 1 ? white_and_black : std::span<const RGBQUAD>(bitmap.colors));
    for (int y = 0; draft && y < bitmap.height; y++) {
        Bytes row;
        if (bitmap.row_size < unpacked_below) {
            const FileBytes given = from.bytes(bitmap.row_size);
            row.assign(given.begin(), given.end());
        } else {
            ByteReader packed(from.bytes(big_endian(from, bitmap.row_size > long_rows_above ? 2 : 1)));
            row = unpack_packbits(packed, used);
        }
        if (from.failed() || row.size() < used)
            return {};
        if (!is_colored) {
            std::copy_n(row.begin(), used, draft.row(y));
            continue;
        }
        const uint8_t* color = &row[row.size() - size_t{3} * bitmap.width];  // behind what is transparent
        for (int x = 0; x < bitmap.width; x++, color++)
            draft.set(x, y, color[0] << 16 | color[bitmap.width] << 8 | color[2 * bitmap.width]);
    }
    return draft.finish();
}

DecodedPicture read_pict(FileBytes file)
{
    ByteReader from(file);
    from.seek(version_at + version_2.size());
    while (!from.failed()) {
        const int code = big_endian(from, 2);
        size_t size = 0;
        if (code == plain_code || code == packed_code || code == colored_code) {
            const PictBitmap bitmap = read_bitmap_header(from, code);
            return {read_rows(from, bitmap), bitmap.bits == 32 ? 24 : bitmap.bits, run_lengths};
        }
        if (code == clip_code)
            size = big_endian(from, 2) - 2;
        else if (code == header_code)
            size = 24;
        else if (code == short_note_code)
            size = 2;
        else if (code == long_note_code) {
            from.skip(2);
            size = big_endian(from, 2);
        } else if (code != 0x1E && code)  // the usual colours, or nothing
            return {};
        from.skip(size + size % 2);
    }
    return {};
}

static void put_colors(ByteWriter& file, std::span<const RGBQUAD> colors)
{
    put_words(file, {0, 0, 0, static_cast<int>(colors.size()) - 1});
    for (int i = 0; const RGBQUAD& color : colors)
        put_words(file, {i++, color.rgbRed * 257, color.rgbGreen * 257, color.rgbBlue * 257});
}

static void put_bitmap_header(ByteWriter& file, const Dib& dib, size_t row_size)
{
    const int width = dib.width(), height = dib.height(), bits = dib.bits_per_pixel();
    const bool is_colored = bits == 24;
    if (is_colored)
        put_words(file, {0, 0xFF});
    put_words(file, {static_cast<int>(row_size) | has_colors, 0, 0, height, width});
    put_words(file, {0, is_colored ? 4 : 0, 0, 0});  // how its rows are packed
    put_words(file, {dots_per_inch, 0, dots_per_inch, 0});
    if (is_colored)
        put_words(file, {16, 32, 3, 8});  // no table of colours; bits of a pixel, its planes and the bits of each
    else
        put_words(file, {0, bits, 1, bits});
    put_words(file, {0, 0, 0, 0, 0, 0});
    if (!is_colored)
        put_colors(file, dib.colors());
    for (int i = 0; i < 2; i++)  // from where to where
        put_words(file, {0, 0, height, width});
    put_words(file, {copy_mode});
}

static Bytes unpacked_row(const Dib& dib, int y, size_t row_size)
{
    if (dib.bits_per_pixel() != 24)
        return Bytes(dib.row(y), dib.row(y) + row_size);
    Bytes row;
    if (row_size < unpacked_below)
        row.push_back(0);
    for (const int shift : {16, 8, 0})
        for (int x = 0; x < dib.width(); x++)
            row.push_back(static_cast<uint8_t>(dib.value(x, y) >> shift));
    return row;
}

Bytes write_pict(const Dib& dib)
{
    const int width = dib.width(), height = dib.height(), bits = dib.bits_per_pixel();
    const bool is_colored = bits == 24;
    const size_t row_size = is_colored ? size_t{4} * width : (size_t{1} * width * bits + 15) / 16 * 2;
    if (row_size >= has_colors)  // this bit of the size has another meaning
        return {};
    ByteWriter file;
    file.zeros(header_size);
    put_words(file, {0, 0, 0, height, width});
    file.text(version_2);
    put_words(file, {header_code, -2, 0, dots_per_inch, 0, dots_per_inch, 0, 0, 0, height, width, 0, 0});
    put_words(file, {clip_code, 10, 0, 0, height, width});

    put_words(file, {is_colored ? colored_code : packed_code});
    put_bitmap_header(file, dib, row_size);
    for (int y = 0; y < height; y++) {
        Bytes row = unpacked_row(dib, y, row_size);
        if (row_size >= unpacked_below) {
            row = packbits(row);
            put_big_endian(file, row.size(), row_size > long_rows_above ? 2 : 1);
        }
        file.bytes(row);
    }
    file.zeros(file.size() % 2);
    put_words(file, {end_code});
    return file.take();
}
