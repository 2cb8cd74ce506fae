#pragma once
#include <functional>

#include "kits/imaging/dib.h"

class ColorRows;

// Each gives a new picture and leaves its own as it is; no picture when there is none or no memory.

// Turned counter-clockwise by any angle and as large as it then needs. Other than quarter turns give colour pictures 24
// bits and leave white corners.
Dib pic_rotate_dib(const Dib& dib, double degrees);
SIZE pic_rotated_size(SIZE size, int degrees);
inline SIZE pic_rotated_size(const Dib& dib, int degrees)
{
    return pic_rotated_size(SIZE{dib.width(), dib.height()}, degrees);
}
Dib pic_mirror_dib(const Dib& dib);                  // left to right
Dib pic_flip_dib(const Dib& dib);                    // top to bottom
Dib pic_crop_dib(const Dib& dib, const RECT& part);  // what of the part lies in the picture

enum class Scaling {
    exact,   // only colours of the picture, same depth
    smooth,  // 24 bits, 32 where it has them, as the next
    bicubic  // keeps edges sharper
};
Dib pic_resize_dib(const Dib& dib, int width, int height, Scaling scaling);
// Only that part of the new picture; not exact
Dib pic_resize_part(const ColorRows& rows, SIZE size, const RECT& part, Scaling scaling);
Dib pic_halve(const ColorRows& rows);  // smooth and quick

// With what the function draws on it, a pixel a unit. Colours that the picture cannot have come out as the nearest.
Dib pic_draw_on_dib(const Dib& dib, const std::function<void(HDC)>& draw);

// Colours. Amounts are -500 to 500, 0 changes nothing.
Dib pic_invert_dib(const Dib& dib);
Dib pic_brighten_dib(const Dib& dib, int amount);
Dib pic_contrast_dib(const Dib& dib, int amount);
Dib pic_make_grey_dib(const Dib& dib);  // 8 bits when it had more

// How a picture lies in a place that it was turned and stretched to. Parts of the place fit together exactly.
class TurnedPlace {
public:
    TurnedPlace(SIZE picture, int angle, bool mirrored, SIZE place);
    RECT source(const RECT& part) const;                  // what of the picture is seen there; empty = nothing
    Dib show(const Dib& source, const RECT& part) const;  // 32 bits whose fourth byte tells how much a pixel covers

private:
    struct Point {
        int64_t x, y;  // in 1 / 2^32 of a pixel
        Point operator+(Point other) const { return {x + other.x, y + other.y}; }
        Point operator*(int64_t times) const { return {x * times, y * times}; }
    };
    Point at(int64_t x, int64_t y) const { return corner_ + right_ * x + below_ * y; }  // in halves of a pixel

    SIZE picture_;
    Point corner_, right_, below_;
};
