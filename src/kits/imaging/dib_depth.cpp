#include "kits/imaging/dib_conversion.h"

#include <algorithm>
#include <array>
#include <set>

#include "kits/imaging/dib_recolor.h"
#include "kits/imaging/dib_rows.h"
#include "kits/imaging/effects.h"

// All colours of a picture in their order when there are no more than that, else none.
static std::vector<uint32_t> few_colors(const Dib& dib, size_t most)
{
    std::set<uint32_t> found;
    uint32_t before = ~0u;
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++) {
            const uint32_t value = rgb_value(dib.color(x, y));
            if (value != before && found.insert(value).second && found.size() > most)
                return {};
            before = value;
        }
    return {found.begin(), found.end()};
}

static std::vector<RGBQUAD> table_of(const std::vector<uint32_t>& values)
{
    std::vector<RGBQUAD> colors(values.size());
    std::ranges::transform(values, colors.begin(), [](uint32_t value) { return rgb_quad(value); });
    return colors;
}

static Dib with_its_colors(const Dib& dib, int bits, const std::vector<uint32_t>& values)
{
    DibDraft draft(dib.width(), dib.height(), bits, table_of(values));
    if (!draft)
        return {};
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++) {
            const auto place = std::lower_bound(values.begin(), values.end(), rgb_value(dib.color(x, y)));
            draft.set(x, y, static_cast<uint32_t>(place - values.begin()));
        }
    return draft.finish();
}

// Colours of 5 bits a channel and how often they occur.
struct ColorCount {
    std::array<uint8_t, 3> channels;  // red, green, blue
    uint32_t pixels;
};

static std::vector<ColorCount> count_colors(const Dib& dib)
{
    std::vector<uint32_t> counts(1 << 15);
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++)
            counts[rgb_555(rgb_value(dib.color(x, y)))]++;
    std::vector<ColorCount> result;
    for (uint32_t i = 0; i < counts.size(); i++)
        if (counts[i])
            result.push_back(
                {{static_cast<uint8_t>(i >> 10), static_cast<uint8_t>(i >> 5 & 31), static_cast<uint8_t>(i & 31)},
                 counts[i]});
    return result;
}

using ColorBox = std::span<ColorCount>;

struct Spread {
    int channel = 0, width = 0;
};
static Spread widest_channel(ColorBox box)
{
    Spread widest;
    for (int channel = 0; channel < 3; channel++) {
        const auto by_channel = [channel](const auto& a, const auto& b) {
            return a.channels[channel] < b.channels[channel];
        };
        const auto [low, high] = std::minmax_element(box.begin(), box.end(), by_channel);
        const int width = high->channels[channel] - low->channels[channel];
        if (width > widest.width)
            widest = {channel, width};
    }
    return widest;
}

static RGBQUAD mean_color(ColorBox box)
{
    uint64_t sums[3] = {}, pixels = 0;
    for (const ColorCount& color : box) {
        for (int i = 0; i < 3; i++)
            sums[i] += uint64_t{color.channels[i]} * color.pixels;
        pixels += color.pixels;
    }
    const auto channel = [pixels](uint64_t sum) {
        return static_cast<BYTE>((sum * 255 + pixels * 15) / (pixels * 31));
    };
    return {channel(sums[2]), channel(sums[1]), channel(sums[0]), 0};
}

// Median cut: the box with the widest spread of colours is halved until there are enough.
static std::vector<RGBQUAD> best_colors(const Dib& dib, size_t count)
{
    std::vector<ColorCount> colors = count_colors(dib);
    std::vector<ColorBox> boxes = {colors};
    while (boxes.size() < count) {
        const auto widest = std::max_element(boxes.begin(), boxes.end(), [](ColorBox a, ColorBox b) {
            return widest_channel(a).width < widest_channel(b).width;
        });
        const auto [channel, width] = widest_channel(*widest);
        if (!width)
            break;
        const ColorBox box = *widest;
        std::sort(box.begin(), box.end(), [channel = channel](const auto& a, const auto& b) {
            return a.channels[channel] < b.channels[channel];
        });
        uint64_t pixels = 0, half = 0;
        for (const ColorCount& color : box)
            pixels += color.pixels;
        size_t cut = 0;
        while (cut + 1 < box.size() && half < pixels / 2)
            half += box[cut++].pixels;
        cut = std::max<size_t>(cut, 1);
        *widest = box.first(cut);
        boxes.push_back(box.subspan(cut));
    }
    std::vector<RGBQUAD> result;
    for (ColorBox box : boxes)
        result.push_back(mean_color(box));
    return result;
}

Dib pic_convert_dib(const Dib& dib, int bits_per_pixel)
{
    if (!dib || dib.bits_per_pixel() == bits_per_pixel)
        return dib;
    if (bits_per_pixel == 1)
        return pic_dither_dib(dib, 1, {}, Dithering::floyd_steinberg);
    if (bits_per_pixel <= 8) {
        const size_t most = size_t{1} << bits_per_pixel;
        const std::vector<uint32_t> values = few_colors(dib, most);
        return values.empty() ? pic_dither_dib(dib, bits_per_pixel, best_colors(dib, most), Dithering::floyd_steinberg)
                              : with_its_colors(dib, bits_per_pixel, values);
    }
    return ColorRows(dib, bits_per_pixel).all();
}

// Empty = those that a new picture of that depth has
static std::vector<RGBQUAD> fixed_colors(int bits)
{
    if (bits != 8)
        return {};
    std::vector<RGBQUAD> colors;
    for (uint32_t i = 0; i < 6 * 6 * 6; i++)
        colors.push_back(rgb_quad(i / 36 * 51 << 16 | i / 6 % 6 * 51 << 8 | i % 6 * 51));
    for (uint32_t grey = 3; colors.size() < 256; grey += 6)
        colors.push_back(rgb_quad(grey * 0x010101));
    return colors;
}

static std::vector<RGBQUAD> colors_for(const Dib& dib, int bits, ColorTable table)
{
    const size_t most = size_t{1} << bits;
    if (table == ColorTable::fixed)
        return fixed_colors(bits);
    if (table == ColorTable::identical && !dib.colors().empty() && dib.colors().size() <= most)
        return {dib.colors().begin(), dib.colors().end()};
    const std::vector<uint32_t> values = few_colors(dib, most);
    return values.empty() ? best_colors(dib, most) : table_of(values);
}

Dib pic_change_color_resolution(const Dib& dib, const ColorResolution& resolution)
{
    const int bits = resolution.bits_per_pixel;
    if (!dib || bits == 24 || bits == 32)
        return pic_convert_dib(dib, bits);
    if (bits <= 8)
        return pic_dither_dib(dib, bits, colors_for(dib, bits, resolution.table), resolution.dithering);
    return recolored(pic_convert_dib(dib, 24), [](uint8_t& red, uint8_t& green, uint8_t& blue) {
        for (uint8_t* channel : {&red, &green, &blue})  // 5 bits are left, spread over the whole range again
            *channel = static_cast<uint8_t>((*channel & 0xF8) | *channel >> 5);
    });
}
