#pragma once
#include <windows.h>

// A run of colours between two, as it fills shapes, texts and labels.
struct Gradient {
    enum Direction { to_right = 0, downward = 90, to_middle = -1 };

    COLORREF first = 0, second = 0;
    int direction = to_right;

    Gradient turned(int angle) const;  // with what it fills, by quarter turns counter-clockwise
    COLORREF at(double part) const;    // of its way: 0 is the first colour, 1 the second
};

// The second colour of what gets a gradient: another one, when both were the same so far
COLORREF gradient_other_end(COLORREF first, COLORREF second);

// Paints the bands of a gradient over a box. What it shall fill else is the caller's clip region.
void color_paint_gradient_box(HDC dc, const RECT& box, const Gradient& gradient);
