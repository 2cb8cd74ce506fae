#include <algorithm>
#include <bit>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_recolor.h"

// Pictures of the Macintosh (PICT) are lists of drawing calls. The bitmap among them is read; a drawing is not.

using namespace std::string_view_literals;
constexpr size_t header_size = 512;  // for the program that wrote the file
constexpr size_t version_at = header_size + 10;
constexpr std::string_view version_1 = "\x11\x01"sv, version_2 = "\x00\x11\x02\xFF"sv;
enum PictCode {
    clip_code = 0x01,
    plain_code = 0x90,  // and the next with a region, as of each kind of bitmap
    packed_code = 0x98,
    colored_code = 0x9A,
    end_code = 0xFF,
    header_code = 0x0C00
};
constexpr int has_colors = 0x8000, copy_mode = 0, dots_per_inch = 72;
constexpr size_t unpacked_below = 8, long_rows_above = 250;

static bool has_version(FileBytes file, std::string_view version)
{
    return file.size() > version_at && begins_with(file.subspan(version_at), version);
}

bool is_pict(FileBytes file)
{
    if (!has_version(file, version_1))
        return has_version(file, version_2);
    ByteReader frame(file.subspan(header_size + 2));  // other files may hold those two bytes
    const uint32_t top = big_endian(frame, 2), left = big_endian(frame, 2);
    return top < big_endian(frame, 2) && left < big_endian(frame, 2);
}

// What follows a call and those after it: bytes, then as many as a number of that size tells.
struct PictCalls {
    int first, bytes, number_size;
};
constexpr int own_size = -2;  // the number counts itself
constexpr PictCalls calls[] = {{0x00, 0, 0}, {0x01, own_size, 2}, {0x02, 8, 0},  {0x03, 2, 0}, {0x04, 1, 0},
                               {0x05, 2, 0}, {0x06, 4, 0},        {0x08, 2, 0},  {0x09, 8, 0}, {0x0B, 4, 0},
                               {0x0D, 2, 0}, {0x0E, 4, 0},        {0x10, 8, 0},  {0x11, 1, 0}, {0x12, 16, 0},
                               {0x15, 2, 0}, {0x17, 0, 0},        {0x1A, 6, 0},  {0x1C, 0, 0}, {0x1D, 6, 0},
                               {0x1E, 0, 0}, {0x1F, 6, 0},        {0x20, 8, 0},  {0x21, 4, 0}, {0x22, 6, 0},
                               {0x23, 2, 0}, {0x24, 0, 2},        {0x28, 4, 1},  {0x29, 1, 1}, {0x2B, 2, 1},
                               {0x2C, 0, 2}, {0x30, 8, 0},        {0x38, 0, 0},  {0x40, 8, 0}, {0x48, 0, 0},
                               {0x50, 8, 0}, {0x58, 0, 0},        {0x60, 12, 0}, {0x68, 4, 0}, {0x70, own_size, 2},
                               {0x78, 0, 0}, {0x80, own_size, 2}, {0x88, 0, 0},  {0x90, 0, 2}, {0xA0, 2, 0},
                               {0xA1, 2, 2}, {0xA2, 0, 2},        {0xB0, 0, 0},  {0xD0, 0, 4}};

static void skip_call(ByteReader& from, int code)
{
    if (code > end_code) {
        from.skip(code < 0x8000 ? (code >> 8) * 2 : code < 0x8100 ? 0 : big_endian(from, 4));
        return;
    }
    const PictCalls& call = *std::prev(std::ranges::upper_bound(calls, code, {}, &PictCalls::first));
    from.skip(std::max(call.bytes, 0));
    if (call.number_size)
        from.skip(big_endian(from, call.number_size) + std::min(call.bytes, 0));
}

struct PictBitmap {
    size_t row_size = 0;
    int width = 0, height = 0, bits = 1, packing = 0, planes = 1;
    bool is_packed = false;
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
    bitmap.is_packed = code >= packed_code && bitmap.row_size >= unpacked_below;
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
    if (code & 1)
        skip_call(from, clip_code);
    return bitmap;
}

// Run lengths of two bytes each
static Bytes unpack_words(ByteReader& from, size_t size)
{
    constexpr int longest = 128;
    Bytes words;
    while (words.size() < size && !from.failed()) {
        const int code = from.u8();
        const FileBytes given = from.bytes(code < longest ? 2 * (code + 1) : 2);
        for (int times = code < longest ? 1 : 257 - code; times; times--)
            words.insert(words.end(), given.begin(), given.end());
    }
    return words;
}

// Long rows tell their size in two bytes. Many programs call them long from 200 bytes on; the first byte is 0 then.
static size_t packed_size(ByteReader& from, size_t row_size)
{
    const size_t size = from.u8();
    return size && row_size <= long_rows_above ? size : size << 8 | from.u8();
}

static uint32_t pixel_of(const PictBitmap& bitmap, const Bytes& row, int x)
{
    if (bitmap.bits <= 8)
        return color_index(row.data(), x, bitmap.bits);
    if (bitmap.bits == 16)
        return value_of_555(row[size_t{2} * x] << 8 | row[size_t{2} * x + 1]);
    const uint8_t* color = &row[row.size() - size_t{3} * bitmap.width + x];  // behind what is transparent
    return color[0] << 16 | color[bitmap.width] << 8 | color[size_t{2} * bitmap.width];
}

static Dib read_rows(ByteReader& from, const PictBitmap& bitmap)
{
    const int bits = bitmap.bits;
    const bool has_planes = bits == 32 && bitmap.packing == 4 && (bitmap.planes == 3 || bitmap.planes == 4);
    const size_t used =
        has_planes ? size_t{1} * bitmap.width * bitmap.planes : (size_t{1} * bitmap.width * bits + 7) / 8;
    constexpr size_t shortest_row = 2;
    if (from.failed() || !(has_planes || (std::has_single_bit(1u * bits) && bits <= 16)) || bitmap.width < 1 ||
        bitmap.height < 1 || bitmap.row_size < (has_planes ? 0 : used) ||
        from.left() / shortest_row < static_cast<size_t>(bitmap.height))
        return {};
    const RGBQUAD white_and_black[] = {rgb_quad(0xFFFFFF), rgb_quad(0)};
    DibDraft draft(bitmap.width, bitmap.height,
                   bits > 8    ? 24
                   : bits == 2 ? 4
                               : bits,
                   bitmap.colors.empty() && bits == 1 ? white_and_black : std::span<const RGBQUAD>(bitmap.colors));
    for (int y = 0; draft && y < bitmap.height; y++) {
        Bytes row;
        if (!bitmap.is_packed) {
            const FileBytes given = from.bytes(bitmap.row_size);
            row.assign(given.begin(), given.end());
        } else {
            ByteReader packed(from.bytes(packed_size(from, bitmap.row_size)));
            row = bits == 16 ? unpack_words(packed, used) : unpack_packbits(packed, used);
        }
        if (from.failed() || row.size() < used)
            return {};
        for (int x = 0; x < bitmap.width; x++)
            draft.set(x, y, pixel_of(bitmap, row, x));
    }
    return draft.finish();
}

DecodedPicture read_pict(FileBytes file)
{
    const bool has_short_codes = has_version(file, version_1);
    ByteReader from(file);
    from.seek(version_at + (has_short_codes ? version_1 : version_2).size());
    while (!from.failed()) {
        const int code = big_endian(from, has_short_codes ? 1 : 2);
        if ((code & ~1) == plain_code || (code >= packed_code && code <= colored_code + 1)) {
            const PictBitmap bitmap = read_bitmap_header(from, code);
            return {read_rows(from, bitmap), bitmap.bits == 32 ? 24 : bitmap.bits, run_lengths};
        }
        if (code == end_code)
            return {};
        skip_call(from, code);
        if (!has_short_codes)
            from.skip(from.position() % 2);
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
