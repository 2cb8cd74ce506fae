#include "ui/shaded_surface.h"

#include <algorithm>
#include <random>

CDibSurface::CDibSurface(int width, int height)
    : width(width), height(height), row_size((width + 3) / 4 * 4), pixels(static_cast<size_t>(row_size) * height)
{
}

uint8_t* CDibSurface::pixel(int x, int y)
{
    const bool inside = x >= 0 && x < width && y >= 0 && y < height;
    return inside ? &pixels[static_cast<size_t>(y) * row_size + x] : nullptr;
}

void CDibSurface::blend_palette(COLORREF color, int percent)
{
    const int share = std::min(percent, 100);
    auto blended = [&](BYTE old, BYTE target) {
        return static_cast<BYTE>((target * share + old * (100 - share)) / 100);
    };
    for (RGBQUAD& entry : palette)
        entry = {.rgbBlue = blended(entry.rgbBlue, GetBValue(color)),
                 .rgbGreen = blended(entry.rgbGreen, GetGValue(color)),
                 .rgbRed = blended(entry.rgbRed, GetRValue(color)),
                 .rgbReserved = 0};
}

void CDibSurface::draw(HDC dc, int x, int y) const
{
    if (pixels.empty())
        return;
    struct {
        BITMAPINFOHEADER header = {};
        std::array<RGBQUAD, 256> palette;
    } info;
    info.header.biSize = sizeof info.header;
    info.header.biWidth = width;
    info.header.biHeight = -height;  // first row on top
    info.header.biPlanes = 1;
    info.header.biBitCount = 8;
    info.palette = palette;
    StretchDIBits(dc, x, y, width, height, 0, 0, width, height, pixels.data(),
                  reinterpret_cast<const BITMAPINFO*>(&info), DIB_RGB_COLORS, SRCCOPY);
}

// ---- Shades

// From light over the colour of buttons to white.
static std::array<RGBQUAD, 256> greys()
{
    std::array<RGBQUAD, 256> palette;
    for (int i = 0; i < 256; ++i) {
        const auto grey = static_cast<BYTE>(i < 128 ? (30720 - 48 * i) / 128 : (24639 + 63 * (i - 128)) / 128);
        palette[i] = {grey, grey, grey, 0};
    }
    return palette;
}

// From -125 to 128 over the range of 0 to 255, nearly flat in the middle.
static int flat_in_middle(int place) { return (place - 127) * (place - 127) * (place - 127) / 16384; }

// Without the noise. Up and left tell the place, from 0 to 255.
static int plain_shade(Shade shade, int noise, int up, int left)
{
    const int range = 255 - 2 * noise;
    switch (shade) {
    case Shade::to_upper_left:
        return noise + range / 2 * (up + left) / 255;
    case Shade::upward:
        return noise + range * up / 255;
    case Shade::to_left:
        return noise + range * left / 255;
    case Shade::upward_bump:
        return flat_in_middle(up) * (128 - noise) / 128 + 128;
    case Shade::leftward_bump:
        return flat_in_middle(left) * (128 - noise) / 128 + 128;
    case Shade::soft_button:
        return std::clamp((flat_in_middle(up) + flat_in_middle(left)) * (128 - noise) / 128 + 128, noise, 255 - noise);
    case Shade::round_button:
        return flat_in_middle(up) * (64 - noise) / 64 + 128;
    case Shade::streaks:
    case Shade::banner:
        return (range - 40) / 2 * (up + left) / 255;  // the streaks add up to 40
    }
    return 128;
}

static void draw_streaks(CDibSurface& surface, std::minstd_rand& random)
{
    auto below = [&](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); };
    auto dot = [&](int x, int y, int value) {
        if (uint8_t* pixel = surface.pixel(x, y))
            *pixel = static_cast<uint8_t>(value);
    };
    for (int streak = 0; streak < 200; ++streak) {
        const int x = below(surface.width), y = below(surface.height), value = below(41);
        const int length = below(std::min(surface.width, surface.height)) / 2;
        for (int i = 0; i < length; ++i) {
            dot(x - i, y + i, value);
            dot(surface.width - x + i, y - i, value);
        }
    }
}

// A dark ramp at the right end and a light one at the left, widest in the middle rows.
static void draw_round_ends(CDibSurface& surface, int noise)
{
    const int width = surface.width, height = surface.height, widest = std::min(16, width / 6);
    for (int y = 0; y < height; ++y) {
        const int from_middle = y - height / 2;
        const int ramp = widest - 4 * widest * from_middle * from_middle / (height * height);
        for (int x = 0; x < ramp; ++x) {
            *surface.pixel(x, y) = static_cast<uint8_t>(255 - noise - 128 * x / widest);
            *surface.pixel(width - 1 - x, y) = static_cast<uint8_t>(noise + 128 * x / widest);
        }
    }
}

CDibSurface shaded_surface(Shade shade, int noise, int width, int height)
{
    CDibSurface surface(std::max(width, 0), std::max(height, 0));
    if (surface.pixels.empty())
        return surface;
    surface.palette = greys();

    std::minstd_rand random;  // starts alike each time, so that a repaint looks the same
    const bool has_streaks = shade == Shade::streaks || shade == Shade::banner;
    if (has_streaks)
        draw_streaks(surface, random);
    const int lowest_noise = has_streaks ? 0 : -noise;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const int up = 255 * (height - 1 - y) / height, left = 255 * (width - x) / width;
            const int grain = lowest_noise + static_cast<int>(random() % static_cast<unsigned>(2 * noise + 1));
            *surface.pixel(x, y) += static_cast<uint8_t>(plain_shade(shade, noise, up, left) + grain);
        }
    if (shade == Shade::round_button)
        draw_round_ends(surface, noise);
    return surface;
}
