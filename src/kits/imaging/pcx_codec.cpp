#include <algorithm>

#include "kits/imaging/codecs.h"

// Paintbrush pictures: each row lies in one or more planes, packed in run lengths.

constexpr size_t header_size = 128, header_colors_at = 16, late_colors_size = 768;
constexpr uint8_t run_mark = 0xC0, late_colors_mark = 0x0C;

struct PcxHeader {
    bool has_runs = false;
    int plane_bits = 0, planes = 0, width = 0, height = 0, plane_row = 0;
    int bits() const { return plane_bits * planes; }
};

static PcxHeader read_header(ByteReader& from)
{
    PcxHeader header;
    from.skip(2);
    header.has_runs = from.u8() == 1;
    header.plane_bits = from.u8();
    const int left = from.u16(), top = from.u16(), right = from.u16(), bottom = from.u16();
    header.width = right - left + 1;
    header.height = bottom - top + 1;
    from.skip(53);
    header.planes = from.u8();
    header.plane_row = from.u16();
    from.seek(header_size);
    return header;
}

bool is_pcx(FileBytes file)
{
    return file.size() > header_size && file[0] == 10 && file[1] <= 5 && file[2] <= 1 && file[3] && file[3] <= 8;
}

static std::vector<RGBQUAD> colors_of(FileBytes triples)
{
    std::vector<RGBQUAD> colors;
    for (size_t i = 0; i + 2 < triples.size(); i += 3)
        colors.push_back(rgb_quad(triples[i] << 16 | triples[i + 1] << 8 | triples[i + 2]));
    return colors;
}

// Empty = the usual ones: many programs leave the table in the header unfilled.
static std::vector<RGBQUAD> read_colors(FileBytes file, int bits)
{
    if (bits == 8) {
        const bool has_late = file.size() > header_size + late_colors_size &&
                              file[file.size() - late_colors_size - 1] == late_colors_mark;
        return has_late ? colors_of(file.last(late_colors_size)) : std::vector<RGBQUAD>();
    }
    const std::vector<RGBQUAD> colors = colors_of(file.subspan(header_colors_at, bits == 1 ? 6 : 48));
    const auto is_first = [&](const RGBQUAD& color) { return rgb_value(color) == rgb_value(colors[0]); };
    return std::all_of(colors.begin(), colors.end(), is_first) ? std::vector<RGBQUAD>() : colors;
}

// Unpacks; runs may go on from one row to the next.
class PcxBytes {
public:
    PcxBytes(ByteReader& from, bool has_runs) : from_(from), has_runs_(has_runs) {}
    uint8_t next()
    {
        while (!left_ && !from_.failed()) {
            value_ = from_.u8();
            left_ = 1;
            if (has_runs_ && value_ >= run_mark) {
                left_ = value_ - run_mark;
                value_ = from_.u8();
            }
        }
        left_--;
        return value_;
    }

private:
    ByteReader& from_;
    bool has_runs_;
    uint8_t value_ = 0;
    int left_ = 0;
};

static uint32_t pixel_of(const PcxHeader& header, const Bytes& planes, int x)
{
    const int bits = header.plane_bits, shift = 8 - bits - x * bits % 8, mask = (1 << bits) - 1;
    uint32_t value = 0;
    for (int plane = 0; plane < header.planes; plane++) {
        const uint32_t part = planes[plane * header.plane_row + x * bits / 8] >> shift & mask;
        value = bits == 8 ? value << 8 | part : value | part << plane;  // colours begin with red, others with bit 0
    }
    return header.bits() == 32 ? on_white(value >> 8, value & 0xFF) : value;
}

DecodedPicture read_pcx(FileBytes file)
{
    ByteReader from(file);
    const PcxHeader header = read_header(from);
    const int bits = header.bits();
    const bool known = (header.plane_bits == 1 && header.planes <= 4) ||
                       ((header.plane_bits == 2 || header.plane_bits == 4) && header.planes == 1) ||
                       (header.plane_bits == 8 && (header.planes == 1 || header.planes == 3 || header.planes == 4));
    constexpr size_t longest_run = 63;
    const size_t packed_size =
        header.bits() ? size_t{1} * header.plane_row * header.planes * std::max(header.height, 0) : 0;
    if (!known || !packed_size || header.width * header.plane_bits > header.plane_row * 8 ||
        packed_size > from.left() * longest_run)
        return {};
    const int depth = bits == 2 || bits == 3 ? 4 : std::min(bits, 24);
    DibDraft draft(header.width, header.height, depth, read_colors(file, bits));
    Bytes planes(static_cast<size_t>(header.plane_row) * header.planes);
    PcxBytes bytes(from, header.has_runs);
    for (int y = 0; draft && y < header.height; y++) {
        for (uint8_t& byte : planes)
            byte = bytes.next();
        if (from.failed())
            return {};
        for (int x = 0; x < header.width; x++)
            draft.set(x, y, pixel_of(header, planes, x));
    }
    return {draft.finish(), bits, header.has_runs ? run_lengths : not_compressed};
}

static void put_runs(ByteWriter& file, const Bytes& plane)
{
    for (size_t i = 0; i < plane.size();) {
        size_t run = 1;
        while (run < 63 && i + run < plane.size() && plane[i + run] == plane[i])
            run++;
        if (run > 1 || plane[i] >= run_mark)
            file.u8(static_cast<uint8_t>(run_mark + run));
        file.u8(plane[i]);
        i += run;
    }
}

static void put_colors(ByteWriter& file, std::span<const RGBQUAD> colors)
{
    for (const RGBQUAD& color : colors) {
        file.u8(color.rgbRed);
        file.u8(color.rgbGreen);
        file.u8(color.rgbBlue);
    }
}

Bytes write_pcx(const Dib& dib)
{
    const int bits = dib.bits_per_pixel();
    const int plane_bits = bits >= 8 ? 8 : 1, planes = bits / plane_bits;
    const int plane_row = (dib.width() * plane_bits + 15) / 16 * 2;
    ByteWriter file;
    for (int value : {10, 5, 1, plane_bits})
        file.u8(static_cast<uint8_t>(value));
    for (int value : {0, 0, dib.width() - 1, dib.height() - 1, 300, 300})
        file.u16(static_cast<uint16_t>(value));
    if (bits <= 4)
        put_colors(file, dib.colors());
    file.zeros(header_colors_at + 49 - file.size());
    file.u8(static_cast<uint8_t>(planes));
    file.u16(static_cast<uint16_t>(plane_row));
    file.u16(1);
    file.zeros(header_size - file.size());
    for (int y = 0; y < dib.height(); y++)
        for (int plane = 0; plane < planes; plane++) {
            Bytes row(plane_row);
            for (int x = 0; x < dib.width(); x++) {
                const uint32_t value = dib.value(x, y);
                if (plane_bits == 8)
                    row[x] = static_cast<uint8_t>(value >> (planes - 1 - plane) * 8);
                else
                    row[x / 8] |= (value >> plane & 1) << (7 - x % 8);
            }
            put_runs(file, row);
        }
    if (bits == 8) {
        file.u8(late_colors_mark);
        put_colors(file, dib.colors());
    }
    return file.take();
}
