#include <algorithm>

#include "kits/imaging/codecs.h"

// Microsoft Paint of Windows 1 and 2: white bits are 1. The second version packs rows.

constexpr std::string_view plain_signature = "DanM", packed_signature = "LinS";
constexpr size_t header_size = 32;

bool is_ms_paint(FileBytes file) { return begins_with(file, plain_signature) || begins_with(file, packed_signature); }

// A zero is followed by a count and the byte that is repeated, another number by so many bytes.
static void unpack_row(FileBytes packed, std::span<uint8_t> row)
{
    ByteReader from(packed);
    for (size_t at = 0; at < row.size() && from.left();) {
        const size_t room = row.size() - at, code = from.u8(), count = std::min<size_t>(code ? code : from.u8(), room);
        if (code)
            std::ranges::copy(from.bytes(std::min(count, from.left())), row.begin() + at);
        else
            std::fill_n(row.begin() + at, count, from.u8());
        at += count;
    }
}

DecodedPicture read_ms_paint(FileBytes file)
{
    const bool is_packed = begins_with(file, packed_signature);
    ByteReader from(file);
    from.skip(plain_signature.size());
    const int width = from.u16(), height = from.u16();
    from.seek(header_size);
    const size_t row_size = (width + 7) / 8;
    if (from.failed() || width > max_dib_side || height > max_dib_side ||
        from.left() < (is_packed ? 2 : row_size) * height)
        return {};
    ByteReader sizes = from;
    if (is_packed)
        from.skip(size_t{2} * height);
    Bytes rows(row_size * height, 0xFF);
    for (int y = 0; y < height; y++) {
        const std::span row = std::span(rows).subspan(y * row_size, row_size);
        if (is_packed)
            unpack_row(from.bytes(sizes.u16()), row);
        else
            std::ranges::copy(from.bytes(row_size), row.begin());
    }
    for (uint8_t& byte : rows)
        byte = static_cast<uint8_t>(~byte);
    return {from.failed() ? Dib() : dib_of_black_bits(width, height, rows, row_size), 1,
            is_packed ? run_lengths : not_compressed};
}

Bytes write_ms_paint(const Dib& dib)
{
    ByteWriter file;
    file.text(plain_signature);
    const auto width = static_cast<uint16_t>(dib.width()), height = static_cast<uint16_t>(dib.height());
    for (uint16_t value : {width, height, uint16_t{1}, uint16_t{1}, uint16_t{1}, uint16_t{1}, width, height})
        file.u16(value);
    file.u32(0);
    ByteReader header(file.result());
    uint16_t check = 0;  // makes all words of the header 0 together
    while (header.left())
        check ^= header.u16();
    file.u16(check);
    file.zeros(header_size - file.size());
    for (int y = 0; y < dib.height(); y++)
        for (uint8_t byte : black_bits(dib, y))
            file.u8(static_cast<uint8_t>(~byte));
    return file.take();
}
