#include <algorithm>

#include "kits/imaging/codecs.h"

// Sun raster files: big-endian header, colour table in three planes, rows of an even length.

constexpr std::string_view signature = "\x59\xA6\x6A\x95";
enum SunKind { sun_old = 0, sun_plain = 1, sun_runs = 2, sun_rgb = 3 };
constexpr uint8_t run_escape = 0x80;

bool is_sun_raster(FileBytes file) { return begins_with(file, signature); }

static Bytes unpacked(ByteReader& from, size_t size)
{
    Bytes bytes;
    while (bytes.size() < size && !from.failed()) {
        uint8_t value = from.u8();
        size_t count = 1;
        if (value == run_escape && (count = from.u8() + size_t{1}) > 1)
            value = from.u8();
        bytes.insert(bytes.end(), std::min(count, size - bytes.size()), value);
    }
    return bytes;
}

DecodedPicture read_sun_raster(FileBytes file)
{
    ByteReader from(file);
    from.skip(signature.size());
    const uint32_t width = big_endian(from, 4), height = big_endian(from, 4), bits = big_endian(from, 4);
    from.skip(4);
    const uint32_t kind = big_endian(from, 4), table_kind = big_endian(from, 4), table_size = big_endian(from, 4);
    const FileBytes table = from.bytes(table_size);
    const bool known_depth = bits == 1 || bits == 4 || bits == 8 || bits == 24 || bits == 32;
    if (from.failed() || !known_depth || kind > sun_rgb || width > max_dib_side || height > max_dib_side)
        return {};
    std::vector<RGBQUAD> colors;
    const size_t count = table.size() / 3;
    for (size_t i = 0; i < count && i < 256 && table_kind == 1; i++)
        colors.push_back(rgb_quad(table[i] << 16 | table[count + i] << 8 | table[2 * count + i]));
    if (bits == 1 && colors.empty())
        colors = {rgb_quad(0xFFFFFF), rgb_quad(0)};

    const size_t row_size = (width * bits + 15) / 16 * 2;
    constexpr size_t best_packing = 256 / 3 + 1;
    if (row_size * height / (kind == sun_runs ? best_packing : 1) > from.left())
        return {};
    const Bytes runs = kind == sun_runs ? unpacked(from, row_size * height) : Bytes();
    const FileBytes rows = kind == sun_runs ? FileBytes(runs) : from.bytes(row_size * height);
    DibDraft draft(width, height, bits, colors);
    if (from.failed() || !draft)
        return {};
    for (uint32_t y = 0; y < height; y++) {
        const FileBytes row = rows.subspan(y * row_size, row_size);
        uint8_t* to = draft.row(y);
        if (bits <= 8) {
            std::copy_n(row.begin(), std::min(row.size(), dib_row_size(width, bits)), to);
            continue;
        }
        for (uint32_t x = 0; x < width; x++, to += bits / 8) {
            const uint8_t* pixel = &row[x * bits / 8 + (bits == 32)];
            to[0] = pixel[kind == sun_rgb ? 2 : 0], to[1] = pixel[1], to[2] = pixel[kind == sun_rgb ? 0 : 2];
            if (bits == 32)
                to[3] = pixel[-1];
        }
    }
    lay_on_white(draft);
    return {draft.finish(), static_cast<int>(bits), kind == sun_runs ? run_lengths : not_compressed};
}

Bytes write_sun_raster(const Dib& dib)
{
    const int bits = dib.bits_per_pixel();
    const size_t row_size = (static_cast<size_t>(dib.width()) * bits + 15) / 16 * 2,
                 count = bits > 1 ? dib.colors().size() : 0;  // many programs know those of 1 bit without colours only
    ByteWriter file;
    file.text(signature);
    for (size_t value : {static_cast<size_t>(dib.width()), static_cast<size_t>(dib.height()), static_cast<size_t>(bits),
                         row_size * dib.height(), size_t{sun_plain}, size_t{count > 0}, count * 3})
        put_big_endian(file, value, 4);
    for (int shift : {16, 8, 0})
        for (const RGBQUAD& color : dib.colors().first(count))
            file.u8(static_cast<uint8_t>(rgb_value(color) >> shift));
    Bytes row(row_size);
    for (int y = 0; y < dib.height(); y++) {
        const uint8_t* from = dib.row(y);
        for (int x = 0; bits == 32 && x < dib.width(); x++) {
            row[x * 4] = 255;  // unused, but some programs let what lies below shine through by it
            std::copy_n(from + x * 4, 3, &row[x * 4 + 1]);
        }
        if (bits == 1)
            std::ranges::copy(black_bits(dib, y), row.begin());
        else if (bits != 32)
            std::copy_n(from, row_size, row.begin());
        file.bytes(row);
    }
    return file.take();
}
