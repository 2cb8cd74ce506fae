#include "kits/imaging/codecs.h"

// Pictures of SGI workstations: big-endian, a plane for each colour, the lowest row first, plain or in runs.

constexpr std::string_view signature{"\x01\xDA", 2};
constexpr size_t header_size = 512;

bool is_sgi(FileBytes file) { return begins_with(file, signature) && file.size() > header_size; }

// A count of 7 bits; with the eighth set so many values follow, else one that is repeated.
static Bytes unpacked(ByteReader from, size_t size, int value_size)
{
    Bytes values;
    while (values.size() < size && !from.failed()) {
        const uint32_t code = big_endian(from, value_size), count = code & 0x7F;
        if (!count)
            break;
        const bool is_repeated = !(code & 0x80);
        uint32_t value = is_repeated ? big_endian(from, value_size) : 0;
        for (uint32_t i = 0; i < count; i++) {
            if (!is_repeated)
                value = big_endian(from, value_size);
            values.push_back(static_cast<uint8_t>(value >> (value_size - 1) * 8));
        }
    }
    values.resize(size);
    return values;
}

DecodedPicture read_sgi(FileBytes file)
{
    ByteReader from(file);
    from.skip(signature.size());
    const bool is_packed = from.u8();
    const int value_size = from.u8(), dimensions = big_endian(from, 2);
    const uint32_t width = big_endian(from, 2), stored_height = big_endian(from, 2),
                   stored_planes = big_endian(from, 2);
    const uint32_t height = dimensions > 1 ? stored_height : 1, planes = dimensions > 2 ? stored_planes : 1;
    const uint64_t rows = uint64_t{height} * planes;
    const uint64_t least = is_packed ? rows * 8 : rows * width * value_size;
    if (value_size < 1 || value_size > 2 || !planes || planes > 4 || least > file.size() - header_size)
        return {};
    const bool has_alpha = planes == 2 || planes == 4;
    DibDraft draft(width, height, has_alpha ? 32 : 24);
    if (!draft)
        return {};
    for (uint32_t row = 0; row < rows; row++) {
        const uint32_t plane = row / height, y = height - 1 - row % height;
        ByteReader codes(file);
        if (is_packed) {
            codes.seek(header_size + row * 4);
            codes.seek(big_endian(codes, 4));
        } else {
            codes.seek(header_size + size_t{row} * width * value_size);
        }
        Bytes values;
        if (is_packed)
            values = unpacked(codes, width, value_size);
        else
            for (uint32_t x = 0; x < width; x++)
                values.push_back(static_cast<uint8_t>(big_endian(codes, value_size) >> (value_size - 1) * 8));
        if (codes.failed())
            return {};
        uint8_t* to = draft.row(y);
        const uint32_t step = has_alpha ? 4 : 3;
        for (uint32_t x = 0; x < width; x++, to += step)
            if (has_alpha && plane == planes - 1)
                to[3] = values[x];
            else if (planes <= 2)
                to[0] = to[1] = to[2] = values[x];
            else
                to[2 - plane] = values[x];
    }
    lay_on_white(draft);
    return {draft.finish(), static_cast<int>(8 * planes), is_packed ? run_lengths : not_compressed};
}
