#include "picture/color_mix.h"

#include <algorithm>

ColorParts light_of(COLORREF color) { return {GetRValue(color), GetGValue(color), GetBValue(color), 0}; }
COLORREF color_of_light(const ColorParts& parts) { return RGB(parts[0], parts[1], parts[2]); }

ColorParts ink_of(COLORREF color)
{
    const int cyan = 255 - GetRValue(color), magenta = 255 - GetGValue(color), yellow = 255 - GetBValue(color);
    const int black = std::min({cyan, magenta, yellow});
    const auto percent = [](int part) { return (part * 100 + 127) / 255; };
    return {percent(cyan - black), percent(magenta - black), percent(yellow - black), percent(black)};
}

COLORREF color_of_ink(const ColorParts& parts)
{
    const auto light = [&](int ink) { return static_cast<int>((100 - std::min(ink + parts[3], 100)) * 2.551); };
    return RGB(light(parts[0]), light(parts[1]), light(parts[2]));
}
