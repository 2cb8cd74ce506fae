#pragma once
#include <windows.h>

#include <algorithm>

#include "support/gdi.h"
#include "support/measure.h"

// The largest place of a picture's proportions in the middle of a box
inline RECT fitted(const RECT& box, SIZE picture)
{
    const double scale =
        std::min(width_of(box) / std::max(1.0, double(picture.cx)), height_of(box) / std::max(1.0, double(picture.cy)));
    const int width = cut(picture.cx * scale), height = cut(picture.cy * scale);
    const int left = box.left + (width_of(box) - width) / 2, top = box.top + (height_of(box) - height) / 2;
    return {left, top, left + width, top + height};
}
