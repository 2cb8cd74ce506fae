#pragma once
#include <windows.h>

#include <array>

// The parts of a colour as the pages of the colour sheet show them.
using ColorParts = std::array<int, 4>;

constexpr int most_of_light = 255, most_of_ink = 100;

ColorParts light_of(COLORREF color);  // red, green, blue
COLORREF color_of_light(const ColorParts& parts);
ColorParts ink_of(COLORREF color);  // cyan, magenta, yellow, black in percent
COLORREF color_of_ink(const ColorParts& parts);
