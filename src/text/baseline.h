#pragma once
#include <windows.h>

#include <cmath>
#include <numbers>

// Mirrored letters lie right only when they are placed by their baseline. Gives where it starts for a text with its
// upper left corner at that place, written with the selected font at an angle counter-clockwise.
inline POINT text_start_of_baseline(HDC dc, POINT corner, double degrees)
{
    XFORM mirrored;
    GetWorldTransform(dc, &mirrored);
    ModifyWorldTransform(dc, nullptr, MWT_IDENTITY);  // under it the font would tell another height
    TEXTMETRICA font;
    GetTextMetricsA(dc, &font);
    SetWorldTransform(dc, &mirrored);
    SetTextAlign(dc, TA_BASELINE);
    const double turn = degrees * std::numbers::pi / 180;
    return {corner.x + std::lround(std::sin(turn) * font.tmAscent),
            corner.y + std::lround(std::cos(turn) * font.tmAscent)};
}
