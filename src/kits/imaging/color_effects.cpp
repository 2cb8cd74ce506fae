#include <array>

#include "kits/imaging/dib_recolor.h"
#include "kits/imaging/effect_functions.h"

// Effects that look at one pixel at a time

static uint8_t channel(double value) { return static_cast<uint8_t>(std::clamp(value + 0.5, 0.0, 255.0)); }

// The brightness that half of the pixels do not reach
static int middle_brightness(const Dib& dib)
{
    std::array<int64_t, 256> counts = {};
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++) {
            const COLORREF color = dib.color(x, y);
            counts[grey_of(GetRValue(color), GetGValue(color), GetBValue(color))]++;
        }
    int64_t left = int64_t{dib.width()} * dib.height() / 2;
    int middle = 0;
    while (middle < 255 && (left -= counts[middle]) >= 0)
        middle++;
    return middle;
}

Dib raise_histogram_contrast(const Dib& dib, int value)
{
    if (!dib)
        return {};
    const double middle = middle_brightness(dib), factor = value <= 0 ? 1 + value / 100.0 : 1 + value / 20.0;
    return with_channels(dib, [=](double channel) { return middle + (channel - middle) * factor; });
}

Dib change_saturation(const Dib& dib, int value)
{
    const double factor = 1 + value / 100.0;
    return recolored(dib, [factor](uint8_t& red, uint8_t& green, uint8_t& blue) {
        const int grey = grey_of(red, green, blue);
        for (uint8_t* color : {&red, &green, &blue})
            *color = channel(grey + (*color - grey) * factor);
    });
}

Dib turn_hue(const Dib& dib, int degrees)
{
    const double turn = (degrees % 360 + 360) / 60.0;  // the colour circle has six corners: red, yellow, green ...
    return recolored(dib, [turn](uint8_t& red, uint8_t& green, uint8_t& blue) {
        const int high = std::max({red, green, blue}), spread = high - std::min({red, green, blue});
        if (!spread)
            return;
        const double hue = high == red     ? static_cast<double>(green - blue) / spread
                           : high == green ? static_cast<double>(blue - red) / spread + 2
                                           : static_cast<double>(red - green) / spread + 4;
        const auto at = [&](int corner) {
            const double distance = std::fmod(corner + hue + turn + 6, 6);
            return channel(high - spread * std::clamp(std::min(distance, 4 - distance), 0.0, 1.0));
        };
        red = at(5), green = at(3), blue = at(1);
    });
}

Dib correct_gamma(const Dib& dib, int hundredths)
{
    const double power = 100.0 / std::max(hundredths, 1);
    return with_channels(dib, [power](double channel) { return std::pow(channel / 255, power) * 255; });
}

Dib solarize(const Dib& dib, int threshold)
{
    return with_channels(dib, [threshold](double channel) { return channel < threshold ? channel : 255 - channel; });
}

Dib posterize(const Dib& dib, int levels)
{
    const double step = 255.0 / (std::max(levels, 2) - 1);
    return with_channels(dib, [step](double channel) { return std::round(channel / step) * step; });
}
