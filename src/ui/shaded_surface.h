#pragma once
#include <windows.h>

#include <array>
#include <cstdint>
#include <vector>

// Grainy grey surfaces of painted buttons and panels.

// A picture of 256 colours, first row on top.
struct CDibSurface {
    CDibSurface() = default;
    CDibSurface(int width, int height);
    uint8_t* pixel(int x, int y);  // nullptr outside the picture
    void blend_palette(COLORREF color, int percent);
    void draw(HDC dc, int x, int y) const;

    int width = 0, height = 0, row_size = 0;
    std::array<RGBQUAD, 256> palette = {};
    std::vector<uint8_t> pixels;
};

enum class Shade {
    to_upper_left = 1,  // where it is brightest
    upward,
    to_left,
    upward_bump,  // the middle grey is a broad band
    leftward_bump,
    soft_button,   // both bumps
    round_button,  // with a dark and a light end
    streaks,
    banner,  // streaks under a text
};
// The noise tells by how much pixels differ from the plain shade.
CDibSurface shaded_surface(Shade shade, int noise, int width, int height);
