#include <algorithm>

#include "kits/imaging/codecs.h"

// Photoshop files: only the finished picture at their end, no layers. It lies in planes, one for each channel.

using namespace std::string_view_literals;
constexpr std::string_view signature = "8BPS\0\1"sv;
enum PsdMode { mode_black = 0, mode_grey = 1, mode_table = 2, mode_rgb = 3, mode_inks = 4 };
constexpr size_t table_size = 768;

bool is_photoshop(FileBytes file) { return begins_with(file, signature); }

// Each note has a number, a name and its content; both end at even places.
static FileBytes color_profile_in(FileBytes notes)
{
    constexpr uint32_t color_profile = 1039;
    ByteReader from(notes);
    while (from.left() > 0 && !from.failed()) {
        from.skip(4);
        const uint32_t number = big_endian(from, 2), name_length = big_endian(from, 1);
        from.skip(name_length | 1);
        const uint32_t size = big_endian(from, 4);
        const FileBytes content = from.bytes(size);
        from.skip(size % 2);
        if (number == color_profile)
            return content;
    }
    return {};
}

DecodedPicture read_photoshop(FileBytes file)
{
    ByteReader from(file);
    from.skip(signature.size() + 6);
    const int channels = big_endian(from, 2), height = big_endian(from, 4), width = big_endian(from, 4);
    const int bits = big_endian(from, 2), mode = big_endian(from, 2);
    const FileBytes table = from.bytes(big_endian(from, 4));
    const FileBytes profile = color_profile_in(from.bytes(big_endian(from, 4)));
    ByteReader layers(from.bytes(big_endian(from, 4)));
    const bool has_layers = layers.left() > 4 && big_endian(layers, 4);
    const bool is_packed = big_endian(from, 2) == 1;
    const int planes = mode == mode_inks ? 4 : mode == mode_rgb ? 3 : 1;
    if (!from.failed() && (mode > mode_inks || bits == 32))
        return {.error = PictureError::unknown_form};
    const bool has_bits = mode == mode_black ? bits == 1 : bits == 8 || (bits == 16 && mode != mode_table);
    if (from.failed() || !has_bits || channels < planes || channels > 56 ||
        (mode == mode_table && table.size() < table_size) || width < 1 || height < 1 || width > max_dib_side ||
        height > max_dib_side)
        return {};
    // Another plane tells what shines through, or what somebody had marked: then there are layers, and not less than
    // none.
    const bool has_alpha = mode != mode_black && mode != mode_table && channels > planes &&
                           (!has_layers || big_endian(layers, 2) & 0x8000);
    const int read_planes = planes + has_alpha, bytes = bits == 16 ? 2 : 1;  // of which the first counts
    const int drawn = has_alpha || mode == mode_inks ? 4 : planes;           // bytes for a pixel
    const size_t row_size = (size_t{1} * width * bits + 7) / 8;
    if (from.left() / (is_packed ? 2 : row_size) < static_cast<size_t>(height) * read_planes)
        return {};
    std::vector<RGBQUAD> colors;
    for (size_t i = 0; mode == mode_table && i < 256; i++)
        colors.push_back(rgb_quad(table[i] << 16 | table[256 + i] << 8 | table[512 + i]));
    if (mode == mode_black)
        colors = {rgb_quad(0xFFFFFF), rgb_quad(0)};
    DibDraft draft(width, height, drawn > 1 ? drawn * 8 : std::min(bits, 8), colors);
    if (is_packed)
        from.skip(size_t{2} * height * channels);
    for (int plane = 0; draft && plane < read_planes; plane++) {
        const bool is_grey = planes == 1 && !plane;
        const int place = is_grey ? 0 : plane == planes || plane == 3 ? 3 : 2 - plane;
        if (plane == 4)
            lay_on_black(draft, profile);  // all inks are there
        for (int y = 0; y < height; y++) {
            const Bytes unpacked = is_packed ? unpack_packbits(from, row_size) : Bytes();
            const FileBytes row = is_packed ? FileBytes(unpacked) : from.bytes(row_size);
            if (from.failed() || row.size() < row_size)
                return {};
            uint8_t* to = draft.row(y) + place;
            for (size_t x = 0; x * bytes < row_size; x++, to += drawn)
                std::fill_n(to, is_grey && has_alpha ? 3 : 1, row[x * bytes]);
        }
    }
    if (mode == mode_inks && !has_alpha)
        lay_on_black(draft, profile);
    if (const ScreenColors colors(profile); draft && mode == mode_rgb)
        for (int y = 0; y < height; y++)
            colors.show(draft.row(y), width, has_alpha);
    lay_on_white(draft);
    return {draft.finish(), bits * planes, is_packed ? run_lengths : not_compressed};
}

Bytes write_photoshop(const Dib& dib)
{
    const int bits = dib.bits_per_pixel(), planes = bits == 24 ? 3 : 1;
    const size_t row_size = (size_t{1} * dib.width() * bits / planes + 7) / 8;
    ByteWriter file, sizes, rows;
    file.text(signature);
    file.zeros(6);
    put_words(file, {planes, 0, dib.height(), 0, dib.width(), std::min(bits, 8),
                     bits == 1   ? mode_black
                     : bits == 8 ? mode_table
                                 : mode_rgb});
    put_big_endian(file, bits == 8 ? table_size : 0, 4);
    for (int shift = 16; bits == 8 && shift >= 0; shift -= 8)
        for (const RGBQUAD& color : dib.colors())
            file.u8(static_cast<uint8_t>(rgb_value(color) >> shift));
    file.zeros(8);
    for (int plane = 0; plane < planes; plane++)
        for (int y = 0; y < dib.height(); y++) {
            Bytes row = bits == 1 ? black_bits(dib, y) : Bytes(row_size);
            for (size_t x = 0; bits > 1 && x < row_size; x++)
                row[x] = dib.row(y)[planes == 3 ? x * 3 + 2 - plane : x];
            row = packbits(row);
            put_big_endian(sizes, row.size(), 2);
            rows.bytes(row);
        }
    put_words(file, {1});
    file.bytes(sizes.result());
    file.bytes(rows.result());
    return file.take();
}
