#include <algorithm>

#include "kits/imaging/codecs.h"

// IFF pictures of the Amiga and of Deluxe Paint: chunks that tell the size, the colours and the rows, whose pixels are
// spread over planes of a bit each or lie in bytes.

bool is_amiga_picture(FileBytes file)
{
    constexpr size_t kind_at = 8;
    return begins_with(file, "FORM") && file.size() > kind_at &&
           (begins_with(file.subspan(kind_at), "ILBM") || begins_with(file.subspan(kind_at), "PBM "));
}

struct AmigaPicture {
    uint32_t width = 0, height = 0;
    int planes = 0, packing = 0;
    bool has_mask = false, half_bright = false, held_colors = false, in_bytes = false;
    std::vector<RGBQUAD> colors;
    FileBytes body;
};

static AmigaPicture read_chunks(FileBytes file)
{
    AmigaPicture picture;
    ByteReader from(file);
    from.skip(8);
    picture.in_bytes = from.text(4) == "PBM ";
    while (from.left() >= 8) {
        const std::string name = from.text(4);
        const uint32_t size = big_endian(from, 4);
        const FileBytes content = from.bytes(std::min<size_t>(size, from.left()));
        from.skip(std::min<size_t>(size % 2, from.left()));
        ByteReader values(content);
        if (name == "BMHD") {
            picture.width = big_endian(values, 2), picture.height = big_endian(values, 2);
            values.skip(4);
            picture.planes = values.u8();
            picture.has_mask = values.u8() == 1;
            picture.packing = values.u8();
        } else if (name == "CMAP") {
            for (size_t i = 0; i + 2 < content.size(); i += 3)
                picture.colors.push_back(rgb_quad(content[i] << 16 | content[i + 1] << 8 | content[i + 2]));
        } else if (name == "CAMG") {
            const uint32_t mode = big_endian(values, 4);
            picture.half_bright = mode & 0x80;
            picture.held_colors = mode & 0x800;
        } else if (name == "BODY") {
            picture.body = content;
        }
    }
    return picture;
}

// Two bits tell whether a pixel takes a colour of the table or changes a channel of its left neighbour.
static uint32_t held_color(const AmigaPicture& picture, uint32_t pixel, uint32_t left)
{
    const int data_bits = picture.planes - 2;
    const uint32_t data = pixel & ((1u << data_bits) - 1), change = pixel >> data_bits;
    if (!change)
        return data < picture.colors.size() ? rgb_value(picture.colors[data]) : 0;
    const int shift = change == 1 ? 0 : change == 2 ? 16 : 8;
    const uint32_t value = data * 255 / ((1u << data_bits) - 1);
    return (left & ~(255u << shift)) | value << shift;
}

DecodedPicture read_amiga_picture(FileBytes file)
{
    AmigaPicture picture = read_chunks(file);
    const int planes = picture.planes;
    const bool known = picture.in_bytes ? planes == 8 : (planes >= 1 && planes <= 8) || planes == 24;
    if (!known || picture.packing > 1 || (picture.held_colors && planes < 5))
        return {};
    if (picture.half_bright && picture.colors.size() == 32)
        for (size_t i = 0; i < 32; i++)
            picture.colors.push_back(rgb_quad(rgb_value(picture.colors[i]) >> 1 & 0x7F7F7F));
    const size_t plane_size = picture.in_bytes ? (picture.width + 1) / 2 * 2 : (picture.width + 15) / 16 * 2;
    const size_t row_size = plane_size * (picture.in_bytes ? 1 : planes + picture.has_mask);
    constexpr size_t best_packing = 64;
    if (row_size * picture.height / (picture.packing ? best_packing : 1) > picture.body.size())
        return {};
    const bool has_table = planes <= 8 && !picture.held_colors;
    DibDraft draft(picture.width, picture.height, has_table ? 8 : 24, picture.colors);
    ByteReader from(picture.body);
    for (uint32_t y = 0; draft && y < picture.height; y++) {
        Bytes row;
        while (row.size() < row_size && !from.failed()) {
            const FileBytes plain = picture.packing ? FileBytes() : from.bytes(plane_size);
            const Bytes unpacked =
                picture.packing ? unpack_packbits(from, plane_size) : Bytes(plain.begin(), plain.end());
            row.insert(row.end(), unpacked.begin(), unpacked.end());
        }
        if (from.failed() || row.size() < row_size)
            return {};
        uint32_t left = picture.colors.empty() ? 0 : rgb_value(picture.colors[0]);
        for (uint32_t x = 0; x < picture.width; x++) {
            uint32_t pixel = picture.in_bytes ? row[x] : 0;
            for (int plane = 0; plane < planes && !picture.in_bytes; plane++)
                pixel |= (row[plane * plane_size + x / 8] >> (7 - x % 8) & 1u) << plane;
            if (picture.held_colors)
                pixel = left = held_color(picture, pixel, left);
            else if (planes == 24)  // red first
                pixel = (pixel & 255) << 16 | (pixel & 0xFF00) | pixel >> 16;
            draft.set(x, y, pixel);
        }
    }
    return {draft.finish(), planes, picture.packing ? run_lengths : not_compressed};
}
