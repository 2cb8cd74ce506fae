#include <algorithm>
#include <array>
#include <bit>
#include <cmath>

#include "kits/imaging/bit_writer.h"
#include "kits/imaging/codecs.h"

// JPEG files (ITU T.81, baseline). The system's own writer cannot let pixels share their colour.

constexpr int side = 8;  // of a block
using Block = std::array<float, side * side>;

constexpr uint8_t zigzag[] = {0,  1,  8,  16, 9,  2,  3,  10, 17, 24, 32, 25, 18, 11, 4,  5,  12, 19, 26, 33, 40, 48,
                              41, 34, 27, 20, 13, 6,  7,  14, 21, 28, 35, 42, 49, 56, 57, 50, 43, 36, 29, 22, 15, 23,
                              30, 37, 44, 51, 58, 59, 52, 45, 38, 31, 39, 46, 53, 60, 61, 54, 47, 55, 62, 63};

// How coarse each frequency may be at half quality, for brightness and for colours
constexpr uint8_t usual_steps[2][side * side] = {
    {16, 11,  10,  16, 24, 40, 51, 61, 12,  12,  14,  19,  26, 58, 60, 55,  14,  13,  16,  24, 40, 57,
     69, 56,  14,  17, 22, 29, 51, 87, 80,  62,  18,  22,  37, 56, 68, 109, 103, 77,  24,  35, 55, 64,
     81, 104, 113, 92, 49, 64, 78, 87, 103, 121, 120, 101, 72, 92, 95, 98,  112, 100, 103, 99},
    {17, 18, 24, 47, 99, 99, 99, 99, 18, 21, 26, 66, 99, 99, 99, 99, 24, 26, 56, 99, 99, 99,
     99, 99, 47, 66, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99,
     99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99}};
using Steps = std::array<uint8_t, side * side>;

// Codes are given by how many there are of each length, from 1 bit on, and by what they stand for.
struct CodeTable {
    std::array<uint8_t, 16> counts;
    std::span<const uint8_t> symbols;
};
constexpr uint8_t mean_symbols[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
constexpr uint8_t detail_symbols[] = {
    0x01, 0x02, 0x03, 0x00, 0x04, 0x11, 0x05, 0x12, 0x21, 0x31, 0x41, 0x06, 0x13, 0x51, 0x61, 0x07, 0x22, 0x71,
    0x14, 0x32, 0x81, 0x91, 0xA1, 0x08, 0x23, 0x42, 0xB1, 0xC1, 0x15, 0x52, 0xD1, 0xF0, 0x24, 0x33, 0x62, 0x72,
    0x82, 0x09, 0x0A, 0x16, 0x17, 0x18, 0x19, 0x1A, 0x25, 0x26, 0x27, 0x28, 0x29, 0x2A, 0x34, 0x35, 0x36, 0x37,
    0x38, 0x39, 0x3A, 0x43, 0x44, 0x45, 0x46, 0x47, 0x48, 0x49, 0x4A, 0x53, 0x54, 0x55, 0x56, 0x57, 0x58, 0x59,
    0x5A, 0x63, 0x64, 0x65, 0x66, 0x67, 0x68, 0x69, 0x6A, 0x73, 0x74, 0x75, 0x76, 0x77, 0x78, 0x79, 0x7A, 0x83,
    0x84, 0x85, 0x86, 0x87, 0x88, 0x89, 0x8A, 0x92, 0x93, 0x94, 0x95, 0x96, 0x97, 0x98, 0x99, 0x9A, 0xA2, 0xA3,
    0xA4, 0xA5, 0xA6, 0xA7, 0xA8, 0xA9, 0xAA, 0xB2, 0xB3, 0xB4, 0xB5, 0xB6, 0xB7, 0xB8, 0xB9, 0xBA, 0xC2, 0xC3,
    0xC4, 0xC5, 0xC6, 0xC7, 0xC8, 0xC9, 0xCA, 0xD2, 0xD3, 0xD4, 0xD5, 0xD6, 0xD7, 0xD8, 0xD9, 0xDA, 0xE1, 0xE2,
    0xE3, 0xE4, 0xE5, 0xE6, 0xE7, 0xE8, 0xE9, 0xEA, 0xF1, 0xF2, 0xF3, 0xF4, 0xF5, 0xF6, 0xF7, 0xF8, 0xF9, 0xFA};
constexpr CodeTable code_tables[] = {{{0, 1, 5, 1, 1, 1, 1, 1, 1}, mean_symbols},
                                     {{0, 2, 1, 3, 3, 2, 4, 3, 5, 5, 4, 4, 0, 0, 1, 125}, detail_symbols}};
constexpr uint8_t sixteen_zeros = 0xF0, rest_is_zero = 0;

struct Code {
    uint16_t bits = 0;
    uint8_t length = 0;
};
using Codes = std::array<Code, 256>;  // by symbol

static Codes codes_of(const CodeTable& table)
{
    Codes codes;
    uint16_t bits = 0;
    auto symbol = table.symbols.begin();
    for (uint8_t length = 1; length <= 16; length++, bits <<= 1)
        for (int i = 0; i < table.counts[length - 1]; i++)
            codes[*symbol++] = {bits++, length};
    return codes;
}

// How much of the brightness, blueness or redness comes from red, green and blue
using ColorParts = std::array<float, 3>;
constexpr ColorParts brightness = {0.299f, 0.587f, 0.114f};
constexpr ColorParts colors[] = {{-0.168736f, -0.331264f, 0.5f}, {0.5f, -0.418688f, -0.081312f}};

// Each value is the mean of so many pixels. Beyond the edge the picture goes on with its last ones.
static Block block_of(const Dib& dib, int left, int top, const ColorParts& parts, int across, int down)
{
    Block block = {};
    for (int y = 0; y < side * down; y++) {
        const uint8_t* row = dib.row(std::min(top + y, dib.height() - 1));
        for (int x = 0; x < side * across; x++) {
            const uint8_t* pixel = row + std::min(left + x, dib.width() - 1) * 3;
            block[y / down * side + x / across] +=
                (parts[0] * pixel[2] + parts[1] * pixel[1] + parts[2] * pixel[0]) / static_cast<float>(across * down);
        }
    }
    return block;
}

// The cosine transform of one side; twice gives that of the block.
static Block transformed(const Block& block)
{
    static const Block cosines = [] {
        Block table;
        for (int u = 0; u < side; u++)
            for (int x = 0; x < side; x++)
                table[u * side + x] =
                    static_cast<float>(std::cos((2 * x + 1) * u * M_PI / 16) * (u ? 0.5 : std::sqrt(0.125)));
        return table;
    }();
    Block result;
    for (int y = 0; y < side; y++)
        for (int u = 0; u < side; u++) {
            float sum = 0;
            for (int x = 0; x < side; x++)
                sum += block[y * side + x] * cosines[u * side + x];
            result[u * side + y] = sum;
        }
    return result;
}

class BlockWriter {
public:
    void put(const Block& values, const Steps& steps, int& mean_before)
    {
        const Block block = transformed(transformed(values));
        int zeros = 0;
        for (int i = 0; i < side * side; i++) {
            const int value = static_cast<int>(std::lround(block[zigzag[i]] / steps[zigzag[i]]));
            if (i == 0) {
                put_value(mean_codes_, 0, value - mean_before);
                mean_before = value;
            } else if (value == 0) {
                zeros++;
            } else {
                for (; zeros > 15; zeros -= 16)
                    put_code(detail_codes_[sixteen_zeros]);
                put_value(detail_codes_, zeros, value);
                zeros = 0;
            }
        }
        if (zeros)
            put_code(detail_codes_[rest_is_zero]);
    }
    Bytes take()
    {
        out_.fill_byte(true);
        return out_.take();
    }

private:
    void put_code(Code code) { out_.put(code.bits, code.length); }
    void put_value(const Codes& codes, int zeros, int value)
    {
        const int length = std::bit_width(static_cast<unsigned>(std::abs(value)));
        put_code(codes[zeros << 4 | length]);
        out_.put(value < 0 ? value + (1 << length) - 1 : value, length);
    }

    const Codes mean_codes_ = codes_of(code_tables[0]), detail_codes_ = codes_of(code_tables[1]);
    BitWriter out_;
};

static Steps steps_for(const uint8_t (&usual)[side * side], int quality)
{
    const int percent = quality ? 100 - (quality - 2) * 95 / 253 : 90;
    const int scale = percent < 50 ? 5000 / percent : 200 - 2 * percent;
    Steps steps;
    std::transform(std::begin(usual), std::end(usual), steps.begin(),
                   [scale](int step) { return static_cast<uint8_t>(std::clamp((step * scale + 50) / 100, 1, 255)); });
    return steps;
}

enum Marker {  // what a segment of the file holds
    frame_size = 0xC0,
    code_table = 0xC4,
    begin_of_picture = 0xD8,
    end_of_picture = 0xD9,
    scan = 0xDA,
    step_table = 0xDB,
    file_kind = 0xE0,
};

static void put_marker(ByteWriter& file, Marker marker) { put_words(file, {0xFF00 | marker}); }

static void put_segment(ByteWriter& file, Marker marker, const Bytes& content)
{
    put_marker(file, marker);
    put_words(file, {static_cast<int>(content.size()) + 2});
    file.bytes(content);
}

using StepTables = std::array<Steps, 2>;  // for brightness and for colours

static void put_steps(ByteWriter& file, const StepTables& steps)
{
    for (uint8_t i = 0; i < 2; i++) {
        Bytes table = {i};
        for (uint8_t place : zigzag)
            table.push_back(steps[i][place]);
        put_segment(file, step_table, table);
    }
}

static void put_codes(ByteWriter& file)
{
    for (uint8_t i = 0; i < 2; i++) {
        Bytes table = {static_cast<uint8_t>(i << 4)};
        table.insert(table.end(), code_tables[i].counts.begin(), code_tables[i].counts.end());
        table.insert(table.end(), code_tables[i].symbols.begin(), code_tables[i].symbols.end());
        put_segment(file, code_table, table);
    }
}

static uint8_t plane_count(const JpegForm& form) { return form.is_grey ? 1 : 3; }

// For each plane its number, how many of its values belong to a unit of blocks, and its table of steps
static void put_frame_size(ByteWriter& file, const Dib& dib, const JpegForm& form)
{
    ByteWriter frame;
    frame.u8(8);  // bits of a value
    put_words(frame, {dib.height(), dib.width()});
    frame.u8(plane_count(form));
    for (uint8_t i = 0; i < plane_count(form); i++) {
        const int share = i ? 1 << 4 | 1 : form.across << 4 | form.down;
        frame.bytes(Bytes{static_cast<uint8_t>(i + 1), static_cast<uint8_t>(share), uint8_t{i > 0}});
    }
    put_segment(file, frame_size, frame.take());
}

static void put_scan(ByteWriter& file, const JpegForm& form)
{
    ByteWriter content;
    content.u8(plane_count(form));
    for (uint8_t i = 0; i < plane_count(form); i++)
        content.bytes(Bytes{static_cast<uint8_t>(i + 1), 0});
    content.bytes(Bytes{0, side * side - 1, 0});  // all frequencies at once
    put_segment(file, scan, content.take());
}

static Bytes coded_blocks(const Dib& dib, const JpegForm& form, const StepTables& steps)
{
    const int across = form.across, down = form.down;
    BlockWriter blocks;
    int means[3] = {};
    for (int top = 0; top < dib.height(); top += side * down)
        for (int left = 0; left < dib.width(); left += side * across) {
            for (int i = 0; i < across * down; i++) {
                Block block = block_of(dib, left + i % across * side, top + i / across * side, brightness, 1, 1);
                for (float& value : block)
                    value -= 128;
                blocks.put(block, steps[0], means[0]);
            }
            for (int i = 1; i < plane_count(form); i++)
                blocks.put(block_of(dib, left, top, colors[i - 1], across, down), steps[1], means[i]);
        }
    return blocks.take();
}

Bytes write_jpeg(const Dib& dib, const JpegForm& wanted)
{
    JpegForm form = wanted;
    if (form.is_grey)
        form.across = form.down = 1;  // there are no colours to share
    const StepTables steps = {steps_for(usual_steps[0], form.quality), steps_for(usual_steps[1], form.quality)};

    ByteWriter file;
    put_marker(file, begin_of_picture);
    constexpr uint8_t dots_high = 300 >> 8, dots_low = 300 & 255;  // an inch
    put_segment(file, file_kind, {'J', 'F', 'I', 'F', 0, 1, 1, 1, dots_high, dots_low, dots_high, dots_low, 0, 0});
    put_steps(file, steps);
    put_frame_size(file, dib, form);
    put_codes(file);
    put_scan(file, form);
    for (uint8_t byte : coded_blocks(dib, form, steps)) {
        file.u8(byte);
        if (byte == 0xFF)
            file.u8(0);  // else it would be a marker
    }
    put_marker(file, end_of_picture);
    return file.take();
}
