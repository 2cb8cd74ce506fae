#include <algorithm>
#include <cmath>

#include "kits/imaging/dib_transform.h"

// Changes the colour table, or all pixels of a picture without one.
template <class Change>
static Dib recolored(const Dib& dib, Change change)
{
    DibDraft draft(dib);
    if (!draft)
        return {};
    for (RGBQUAD& color : draft.colors())
        change(color.rgbRed, color.rgbGreen, color.rgbBlue);
    const int bytes = dib.bits_per_pixel() / 8;
    for (int y = 0; bytes > 1 && y < dib.height(); y++) {
        uint8_t* pixel = draft.row(y);
        for (int x = 0; x < dib.width(); x++, pixel += bytes)
            change(pixel[2], pixel[1], pixel[0]);
    }
    return draft.finish();
}

template <class Channel>
static Dib with_channels(const Dib& dib, Channel channel)
{
    uint8_t changed[256];
    for (int i = 0; i < 256; i++)
        changed[i] = static_cast<uint8_t>(std::clamp(static_cast<int>(std::lround(channel(i))), 0, 255));
    return recolored(dib, [&changed](uint8_t& red, uint8_t& green, uint8_t& blue) {
        red = changed[red], green = changed[green], blue = changed[blue];
    });
}

Dib pic_invert_dib(const Dib& dib)
{
    return with_channels(dib, [](double value) { return 255 - value; });
}

Dib pic_brighten_dib(const Dib& dib, int amount)
{
    return with_channels(dib, [amount](double value) { return value + amount * 255 / 500.0; });
}

Dib pic_contrast_dib(const Dib& dib, int amount)
{
    const double factor = amount <= 0 ? 1 + amount / 500.0 : 1 + amount / 100.0;
    return with_channels(dib, [factor](double value) { return 127.5 + (value - 127.5) * factor; });
}

static uint8_t grey_of(int red, int green, int blue)
{
    return static_cast<uint8_t>((blue * 28 + green * 151 + red * 77) >> 8);
}

Dib pic_make_grey_dib(const Dib& dib)
{
    if (dib.bits_per_pixel() <= 8)
        return recolored(
            dib, [](uint8_t& red, uint8_t& green, uint8_t& blue) { red = green = blue = grey_of(red, green, blue); });
    DibDraft draft(dib.width(), dib.height(), 8);
    if (!draft)
        return {};
    const int bytes = dib.bits_per_pixel() / 8;
    for (int y = 0; y < dib.height(); y++) {
        const uint8_t* pixel = dib.row(y);
        uint8_t* to = draft.row(y);
        for (int x = 0; x < dib.width(); x++, pixel += bytes)
            *to++ = grey_of(pixel[2], pixel[1], pixel[0]);
    }
    return draft.finish();
}
