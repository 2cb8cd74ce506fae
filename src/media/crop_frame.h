#pragma once
#include <windows.h>

#include <optional>

// The frame round the part of a picture that is taken. Room is the size of the picture; all is in its pixels.

constexpr int smallest_crop = 10;  // side that dragging leaves

// What the mouse takes hold of: an edge (-1 left or top, 1 right or bottom), two at a corner, or all of it.
struct CropGrip {
    int x = 0, y = 0;
    bool moves() const { return !x && !y; }
};
std::optional<CropGrip> crop_grip_at(const RECT& frame, POINT mouse);

// The frame as it was at the press, after the mouse has gone that far
RECT crop_dragged(const RECT& frame, CropGrip grip, SIZE way, SIZE room);

// A frame that is too large for the picture leaves the same margin on both sides.
RECT crop_fitted(const RECT& frame, SIZE room);
