#include <algorithm>

#include "kits/imaging/codecs.h"

// WordPerfect graphics of version 1 are records. The bitmap and its colours are read; a drawing is not.

constexpr std::string_view signature = "\xFFWPC";
constexpr size_t header_size = 16, longest_run = 127;
constexpr uint8_t graphic_file = 0x16, run = 0x80;
enum WpgRecord { bitmap_record = 0x0B, colors_record = 0x0E, start_record = 0x0F, end_record = 0x10 };
constexpr int dots_per_inch = 300;

bool is_word_perfect(FileBytes file)
{
    return file.size() > header_size && begins_with(file, signature) && file[9] == graphic_file && file[10] == 1;
}

static size_t record_size(ByteReader& from)
{
    const size_t size = from.u8();
    if (size < 0xFF)
        return size;
    const size_t word = from.u16();
    return word & 0x8000 ? (word & 0x7FFF) << 16 | from.u16() : word;
}

// A run is followed by its byte, an empty one by a count of bytes 0xFF; a zero by how often the row above comes again.
static Bytes unpacked(ByteReader& from, size_t size, size_t row_size)
{
    Bytes rows;
    while (rows.size() < size && !from.failed()) {
        const uint8_t code = from.u8();
        const size_t left = size - rows.size(), count = code & longest_run;
        if (code & run) {
            const size_t length = count ? count : from.u8();
            rows.insert(rows.end(), std::min(length, left), count ? from.u8() : 0xFF);
        } else if (count) {
            const FileBytes given = from.bytes(count);
            rows.insert(rows.end(), given.begin(), given.begin() + std::min(given.size(), left));
        } else if (rows.size() < row_size) {
            return {};
        } else {
            const Bytes above(rows.end() - row_size, rows.end());
            for (int i = from.u8(); i > 0 && rows.size() < size; i--)
                rows.insert(rows.end(), above.begin(), above.end());
        }
    }
    return rows;
}

static Dib read_bitmap(ByteReader from, std::span<const RGBQUAD> colors)
{
    const int width = from.u16(), height = from.u16(), bits = from.u16();
    from.skip(4);
    const size_t row_size = (size_t{1} * width * bits + 7) / 8, size = row_size * height;
    constexpr size_t most_repeated = 255;
    if (from.failed() || (bits != 1 && bits != 4 && bits != 8) || height / most_repeated > from.left())
        return {};
    DibDraft draft(width, height, bits, colors.first(std::min(colors.size(), size_t{1} << bits)));
    const Bytes rows = draft ? unpacked(from, size, row_size) : Bytes();
    if (rows.size() < size)
        return {};
    for (int y = 0; draft && y < height; y++)
        std::copy_n(rows.begin() + y * row_size, row_size, draft.row(y));
    return draft.finish();
}

DecodedPicture read_word_perfect(FileBytes file)
{
    ByteReader from(file);
    from.seek(header_size);
    std::vector<RGBQUAD> colors;
    while (!from.failed()) {
        const int kind = from.u8();
        ByteReader record(from.bytes(record_size(from)));
        if (kind == colors_record) {
            const size_t first = record.u16(), count = record.u16();
            colors.resize(std::max<size_t>(colors.size(), std::min<size_t>(first + count, 256)));
            for (size_t i = first; i < colors.size() && record.left() >= 3; i++)
                for (BYTE* channel : {&colors[i].rgbRed, &colors[i].rgbGreen, &colors[i].rgbBlue})
                    *channel = record.u8();
        } else if (kind == bitmap_record) {
            const Dib dib = read_bitmap(record, colors);
            return {dib, dib.bits_per_pixel(), run_lengths};
        } else if (kind == end_record) {
            break;
        }
    }
    return {};
}

static Bytes packed(FileBytes row)
{
    Bytes result;
    while (!row.empty()) {
        const auto run_at = [row](size_t from) {
            size_t count = 1;
            while (count < longest_run && from + count < row.size() && row[from + count] == row[from])
                count++;
            return count;
        };
        size_t count = run_at(0);
        if (count > 1) {
            result.insert(result.end(), {static_cast<uint8_t>(run | count), row[0]});
        } else {
            while (count < std::min(row.size(), longest_run) && run_at(count) < 3)
                count++;
            result.push_back(static_cast<uint8_t>(count));
            result.insert(result.end(), row.begin(), row.begin() + count);
        }
        row = row.subspan(count);
    }
    return result;
}

static void put_record(ByteWriter& file, int kind, const Bytes& content)
{
    file.u8(static_cast<uint8_t>(kind));
    file.u8(0xFF);
    file.u16(static_cast<uint16_t>(0x8000 | content.size() >> 16));
    file.u16(static_cast<uint16_t>(content.size()));
    file.bytes(content);
}

Bytes write_word_perfect(const Dib& dib)
{
    const auto width = static_cast<uint16_t>(dib.width()), height = static_cast<uint16_t>(dib.height());
    const auto bits = static_cast<uint16_t>(dib.bits_per_pixel());
    const auto units = [](int pixels) { return static_cast<uint16_t>(std::min(pixels * 4, 0xFFFF)); };  // 1/1200 inch
    ByteWriter start, colors, bitmap, file;
    start.u8(1);
    start.u8(0);
    start.u16(units(width));
    start.u16(units(height));
    colors.u16(0);
    colors.u16(static_cast<uint16_t>(dib.colors().size()));
    for (const RGBQUAD& color : dib.colors())
        for (BYTE channel : {color.rgbRed, color.rgbGreen, color.rgbBlue})
            colors.u8(channel);
    for (uint16_t value : {width, height, bits, uint16_t{dots_per_inch}, uint16_t{dots_per_inch}})
        bitmap.u16(value);
    const size_t row_size = (size_t{1} * width * bits + 7) / 8;
    for (int y = 0; y < height; y++)
        bitmap.bytes(packed({dib.row(y), row_size}));

    file.text(signature);
    file.u32(header_size);
    for (int value : {1, int{graphic_file}, 1, 0})
        file.u8(static_cast<uint8_t>(value));
    file.zeros(header_size - file.size());
    put_record(file, start_record, start.result());
    put_record(file, colors_record, colors.result());
    put_record(file, bitmap_record, bitmap.result());
    put_record(file, end_record, {});
    return file.take();
}
