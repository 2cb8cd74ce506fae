#include <algorithm>
#include <charconv>
#include <map>
#include <string>

#include "kits/imaging/codecs.h"

// Pictures of the X Window System: bitmaps and pixmaps are pieces of C source, window dumps are binary.

static std::string_view text_of(FileBytes file) { return {reinterpret_cast<const char*>(file.data()), file.size()}; }

static int number_in(std::string_view text, int base = 10)
{
    int value = 0;
    const size_t begin = std::min(text.find_first_not_of(" \t"), text.size());
    std::from_chars(text.data() + begin, text.data() + text.size(), value, base);
    return value;
}

bool is_x_bitmap(FileBytes file)
{
    const std::string_view begin = text_of(file).substr(0, 2000);
    return begin.find("#define") != begin.npos && begin.find("_width") != begin.npos;
}

// Each byte holds eight pixels, the first one in its lowest bit; 1 is black.
DecodedPicture read_x_bitmap(FileBytes file)
{
    const std::string_view text = text_of(file);
    const auto number_behind = [text](std::string_view name) {
        const size_t at = text.find(name);
        return at == text.npos ? 0 : number_in(text.substr(at + name.size()));
    };
    const int width = number_behind("_width"), height = number_behind("_height");
    size_t at = std::min(text.find('{'), text.size());
    constexpr size_t shortest_byte = 2;
    if (width < 1 || height < 1 || width > max_dib_side || height > max_dib_side ||
        (text.size() - at) / shortest_byte < (size_t{1} * width + 7) / 8 * height)
        return {};
    DibDraft draft(width, height, 1);
    for (int y = 0; draft && y < height; y++)
        for (int x = 0; x < width; x += 8) {
            at = text.find("0x", at);
            if (at == text.npos)
                return {};
            const int bits = number_in(text.substr(at + 2, 2), 16);
            at += 2;
            for (int i = 0; i < std::min(8, width - x); i++)
                draft.set(x + i, y, !(bits >> i & 1));
        }
    return {draft.finish(), 1, not_compressed};
}

bool is_x_pixmap(FileBytes file) { return begins_with(file, "/* XPM */"); }

static std::string_view next_string(std::string_view& text)
{
    const size_t begin = text.find('"'), end = begin == text.npos ? begin : text.find('"', begin + 1);
    if (end == text.npos)
        return text = {};
    const std::string_view found = text.substr(begin + 1, end - begin - 1);
    text.remove_prefix(end + 1);
    return found;
}

static std::string_view next_word(std::string_view& text)
{
    text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
    const std::string_view word = text.substr(0, text.find_first_of(" \t"));
    text.remove_prefix(word.size());
    return word;
}

// "#RRGGBB", also with one or four digits a channel, or a name
static std::optional<uint32_t> parse_color(std::string_view text)
{
    if (!text.starts_with('#'))
        return x_color(std::string(text));
    const size_t digits = (text.size() - 1) / 3;
    uint32_t value = 0;
    for (size_t i = 0; i < 3; i++) {
        const int channel = number_in(text.substr(1 + i * digits, std::min<size_t>(digits, 2)), 16);
        value = value << 8 | (digits == 1 ? channel * 17 : channel);
    }
    return value;
}

// What is given for a kind of screen in "s sky c light blue m white"; names may have blanks.
static std::string color_for(std::string_view screen, std::string_view line)
{
    constexpr std::string_view marks[] = {"c", "g", "g4", "m", "s"};
    std::string color;
    bool is_here = false;
    for (std::string_view word = next_word(line); !word.empty(); word = next_word(line))
        if (std::ranges::find(marks, word) != std::end(marks))
            is_here = word == screen;
        else if (is_here)
            color += word;
    return color;
}

// The best that is given
static std::optional<uint32_t> read_color(std::string_view line)
{
    for (const char* screen : {"c", "g", "g4", "m"})
        if (const std::string color = color_for(screen, line); !color.empty())
            return parse_color(color);
    return std::nullopt;
}

// Strings: the sizes, then each colour with the letters that stand for it, then the rows.
DecodedPicture read_x_pixmap(FileBytes file)
{
    std::string_view text = text_of(file), sizes = next_string(text);
    const int width = number_in(next_word(sizes)), height = number_in(next_word(sizes));
    const int color_count = number_in(next_word(sizes)), letters = number_in(next_word(sizes));
    if (width < 1 || height < 1 || letters < 1 || letters > 8 || width > max_dib_side || height > max_dib_side ||
        size_t{1} * width * height * letters > text.size())
        return {};
    std::map<std::string_view, uint32_t> colors;
    for (int i = 0; i < color_count && !text.empty(); i++) {
        const std::string_view line = next_string(text), key = line.substr(0, letters);
        const auto color = read_color(line.substr(key.size()));
        if (!color)
            return {.error = PictureError::unknown_form};
        colors[key] = *color;
    }
    DibDraft draft(width, height, 24);
    for (int y = 0; draft && y < height; y++) {
        const std::string_view row = next_string(text);
        if (row.size() < size_t{1} * width * letters)
            return {};
        for (int x = 0; x < width; x++)
            draft.set(x, y, colors[row.substr(size_t{1} * x * letters, letters)]);
    }
    return {draft.finish(), color_count <= 256 ? 8 : 24, not_compressed};
}

struct WindowDump {
    uint32_t header_size, version, kind, depth, width, height, first_x, byte_order, unit, bit_order, padding, bits,
        row_size, visual, red, green, blue, bits_per_color, table_size, colors;
};

static WindowDump dump_header(FileBytes file)
{
    WindowDump dump = {};
    ByteReader from(file);
    for (uint32_t* field = &dump.header_size; field <= &dump.colors; field++)
        *field = big_endian(from, 4);
    return dump;
}

bool is_window_dump(FileBytes file)
{
    constexpr uint32_t least_header = 100, version = 7;
    const WindowDump dump = dump_header(file);
    return dump.version == version && dump.header_size >= least_header && dump.header_size < file.size() &&
           dump.kind <= 2 && dump.depth <= 32;
}

static uint8_t channel(uint32_t value, uint32_t mask)
{
    return mask ? static_cast<uint8_t>(uint64_t{value & mask} * 255 / mask) : 0;
}

DecodedPicture read_window_dump(FileBytes file)
{
    constexpr int color_size = 12;
    const WindowDump dump = dump_header(file);
    ByteReader from(file);
    from.skip(dump.header_size);
    const int bits = static_cast<int>(dump.bits);
    const bool known = (bits == 1 && dump.depth == 1) || bits == 8 || bits == 16 || bits == 24 || bits == 32;
    if (!known || dump.colors > 65536 || dump.colors * color_size > from.left())
        return {};
    std::map<uint32_t, uint32_t> colors;
    for (uint32_t i = 0; i < dump.colors; i++) {
        const uint32_t pixel = big_endian(from, 4);
        uint32_t value = 0;
        for (int i = 0; i < 3; i++)
            value = value << 8 | big_endian(from, 2) >> 8;
        from.skip(2);
        colors[pixel] = value;
    }
    if (dump.width > max_dib_side || dump.height > max_dib_side || dump.row_size < (dump.width * dump.bits + 7) / 8 ||
        uint64_t{dump.row_size} * dump.height > from.left())
        return {};
    DibDraft draft(dump.width, dump.height, 24);
    const bool has_table = !dump.red || bits <= 8;
    for (uint32_t y = 0; draft && y < dump.height; y++) {
        ByteReader row(from.bytes(dump.row_size));
        uint32_t byte = 0;
        for (uint32_t x = 0; x < dump.width; x++) {
            uint32_t pixel = 0;
            if (bits == 1) {
                byte = x % 8 ? byte : row.u8();
                pixel = byte >> (dump.bit_order ? 7 - x % 8 : x % 8) & 1;
            } else if (dump.byte_order) {
                pixel = big_endian(row, bits / 8);
            } else {
                for (int shift = 0; shift < bits; shift += 8)
                    pixel |= uint32_t{row.u8()} << shift;
            }
            if (has_table)
                draft.set(x, y, colors.empty() ? pixel * (bits == 1 ? 0xFFFFFF : 0x010101) : colors[pixel]);
            else
                draft.set(x, y,
                          channel(pixel, dump.red) << 16 | channel(pixel, dump.green) << 8 | channel(pixel, dump.blue));
        }
    }
    return {draft.finish(), bits, not_compressed};
}
