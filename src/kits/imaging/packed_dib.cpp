#include <algorithm>
#include <bit>
#include <optional>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"

// Device-independent bitmaps as others write them: since OS/2 there are short and long headers, rows from top or
// bottom, run lengths and pixels of 16 bits.

struct ForeignHeader {
    int width = 0, height = 0, bits = 0;
    bool upper_row_first = false;
    uint32_t compression = BI_RGB;
    uint32_t masks[4] = {};  // red, green, blue and alpha of 16 and 32 bits
    std::vector<RGBQUAD> colors;
};

static std::vector<RGBQUAD> read_colors(ByteReader& from, size_t count, bool with_fourth_byte)
{
    std::vector<RGBQUAD> colors;
    for (size_t i = 0; i < count && !from.failed(); i++) {
        RGBQUAD color = {};
        color.rgbBlue = from.u8(), color.rgbGreen = from.u8(), color.rgbRed = from.u8();
        if (with_fourth_byte)
            from.skip(1);
        colors.push_back(color);
    }
    return colors;
}

static std::optional<ForeignHeader> read_short_header(ByteReader& from)
{
    ForeignHeader header;
    header.width = from.u16();
    header.height = from.u16();
    from.skip(2);
    header.bits = from.u16();
    if (header.bits <= 8)
        header.colors = read_colors(from, size_t{1} << header.bits, false);
    return header;
}

static std::optional<ForeignHeader> read_long_header(ByteReader& from, uint32_t size)
{
    ForeignHeader header;
    header.width = from.i32();
    const int32_t height = from.i32();
    header.upper_row_first = height < 0;
    header.height = height == INT32_MIN ? 0 : std::abs(height);
    from.skip(2);
    header.bits = from.u16();
    header.compression = from.u32();
    from.skip(12);
    const uint32_t color_count = from.u32();
    from.skip(4);
    constexpr uint32_t default_masks[2][3] = {{0x7C00, 0x3E0, 0x1F}, {0xFF0000, 0xFF00, 0xFF}};
    std::copy_n(default_masks[header.bits == 32], 3, header.masks);
    const bool has_masks = header.compression == BI_BITFIELDS;
    constexpr uint32_t with_alpha = 56;
    const int mask_count = !has_masks ? 0 : size >= with_alpha ? 4 : 3;
    for (uint32_t& mask : std::span(header.masks).first(mask_count))
        mask = from.u32();
    const uint32_t read = 40 + 4 * mask_count;
    if (size > read)
        from.skip(size - read);
    const size_t most = header.bits <= 8 ? size_t{1} << header.bits : 0;
    header.colors = read_colors(from, std::min<size_t>(color_count ? color_count : most, 256), true);
    return header;
}

static std::optional<ForeignHeader> read_header(ByteReader& from)
{
    const uint32_t size = from.u32();
    if (size != sizeof(BITMAPCOREHEADER) && (size < sizeof(BITMAPINFOHEADER) || size > 1024))
        return {};
    const auto header = size == sizeof(BITMAPCOREHEADER) ? read_short_header(from) : read_long_header(from, size);
    const bool known_depth = header->bits == 1 || header->bits == 4 || header->bits == 8 || header->bits == 16 ||
                             header->bits == 24 || header->bits == 32;
    return known_depth && !from.failed() ? header : std::nullopt;
}

static uint8_t channel(uint32_t value, uint32_t mask)
{
    if (!mask)
        return 0;
    const int shift = std::countr_zero(mask);
    return static_cast<uint8_t>(uint64_t{(value & mask) >> shift} * 255 / (mask >> shift));
}

static void put_masked(const ForeignHeader& header, std::span<const uint8_t> pixels, uint8_t* row)
{
    ByteReader from(pixels);
    for (int x = 0; x < header.width; x++) {
        const uint32_t value = header.bits == 16 ? from.u16() : from.u32();
        for (int i = 2; i >= 0; i--)
            *row++ = channel(value, header.masks[i]);
        if (header.bits == 32 || header.masks[3])
            *row++ = channel(value, header.masks[3]);
    }
}

static Dib read_rows(const ForeignHeader& header, ByteReader& from, bool masked)
{
    const size_t row_size = dib_row_size(std::max(header.width, 0), header.bits);
    if (row_size * std::max(header.height, 0) > from.left())
        return {};  // before memory is taken for what is not there
    const int bits = header.bits != 16 ? header.bits : header.masks[3] ? 32 : 24;
    DibDraft draft(header.width, header.height, bits, header.colors);
    for (int i = 0; draft && i < header.height; i++) {
        uint8_t* row = draft.row(header.upper_row_first ? i : header.height - 1 - i);
        const std::span<const uint8_t> pixels = from.bytes(row_size);
        if (masked)
            put_masked(header, pixels, row);
        else
            std::copy(pixels.begin(), pixels.end(), row);
    }
    lay_on_white(draft);
    return draft.finish();
}

// Runs of equal pixels, runs of given ones, and jumps. What no run reaches keeps the first colour.
static Dib read_runs(const ForeignHeader& header, ByteReader& from)
{
    DibDraft draft(header.width, header.height, header.bits, header.colors);
    if (!draft)
        return {};
    const bool nibbles = header.bits == 4;
    int x = 0, y = header.height - 1;
    const auto put = [&](int value) {
        if (x < header.width && y >= 0)
            draft.set(x, y, value);
        x = std::min(x + 1, header.width);
    };
    while (y >= 0) {
        const int count = from.u8(), value = from.u8();
        if (from.failed())
            return {};
        if (count) {
            for (int i = 0; i < count; i++)
                put(!nibbles ? value : i % 2 ? value & 15 : value >> 4);
        } else if (value == 0) {
            x = 0, y--;
        } else if (value == 1) {
            break;
        } else if (value == 2) {
            x = std::min(x + from.u8(), header.width);
            y -= from.u8();
        } else {
            const std::span<const uint8_t> pixels = from.bytes(nibbles ? (value + 3) / 4 * 2 : (value + 1) / 2 * 2);
            if (from.failed())
                return {};
            for (int i = 0; i < value; i++)
                put(!nibbles ? pixels[i] : i % 2 ? pixels[i / 2] & 15 : pixels[i / 2] >> 4);
        }
    }
    return draft.finish();
}

static Dib read_pixels(const ForeignHeader& header, ByteReader& from)
{
    if (header.compression == BI_BITFIELDS ? header.bits >= 16 : header.compression == BI_RGB && header.bits == 16)
        return read_rows(header, from, true);
    if (header.compression == BI_RGB)
        return read_rows(header, from, false);
    const bool runs =
        (header.compression == BI_RLE8 && header.bits == 8) || (header.compression == BI_RLE4 && header.bits == 4);
    return runs && !header.upper_row_first ? read_runs(header, from) : Dib();
}

Dib dib_from_packed(std::span<const uint8_t> packed)
{
    ByteReader from(packed);
    const auto header = read_header(from);
    return header ? read_pixels(*header, from) : Dib();
}

Dib dib_from_packed(std::span<const uint8_t> header_bytes, std::span<const uint8_t> rows)
{
    ByteReader from(header_bytes), pixels(rows);
    const auto header = read_header(from);
    return header ? read_pixels(*header, pixels) : Dib();
}
