#pragma once
#include <algorithm>
#include <cmath>

#include "kits/imaging/dib.h"

// Of a pixel in a row of 1, 2, 4 or 8 bits a pixel: its place in the colour table
inline int color_index(const uint8_t* row, int x, int bits)
{
    return row[x * bits / 8] >> (8 - bits - x * bits % 8) & ((1 << bits) - 1);
}

inline uint8_t grey_of(int red, int green, int blue)
{
    return static_cast<uint8_t>((blue * 28 + green * 151 + red * 77) >> 8);
}

// Changes the colour table, or all pixels of a picture without one.
template <class Change>
Dib recolored(const Dib& dib, Change change)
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
Dib with_channels(const Dib& dib, Channel channel)
{
    uint8_t changed[256];
    for (int i = 0; i < 256; i++)
        changed[i] = static_cast<uint8_t>(std::clamp(static_cast<int>(std::lround(channel(i))), 0, 255));
    return recolored(dib, [&changed](uint8_t& red, uint8_t& green, uint8_t& blue) {
        red = changed[red], green = changed[green], blue = changed[blue];
    });
}
