#include "picture/gradient.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "kits/imaging/dib_drawing.h"
#include "support/gdi.h"
#include "support/measure.h"

constexpr int band_count = 210;

Gradient Gradient::turned(int angle) const
{
    Gradient result = *this;
    if (direction == to_middle)
        return result;
    const bool was_downward = direction == downward;
    if (angle == 90 || angle == 270)
        result.direction = was_downward ? to_right : downward;
    if (angle == 180 || (angle == 90 && !was_downward) || (angle == 270 && was_downward))
        std::swap(result.first, result.second);
    return result;
}

COLORREF Gradient::at(double part) const
{
    COLORREF color = 0;
    for (const int shift : {16, 8, 0}) {
        const int start = first >> shift & 255, end = second >> shift & 255;
        color |= rounded(start + part * (end - start)) << shift;
    }
    return color;
}

COLORREF gradient_other_end(COLORREF first, COLORREF second)
{
    if (second != first)
        return second;
    constexpr COLORREF white = RGB(255, 255, 255), black = 0;
    const bool is_light = GetRValue(first) + 2 * GetGValue(first) + GetBValue(first) > 2 * 255;
    return Gradient{first, is_light ? black : white}.at(0.65);  // seen on white paper as well
}

static COLORREF band_color(const Gradient& gradient, int band) { return gradient.at(band / (band_count - 1.0)); }

static std::vector<RGBQUAD> band_colors(const Gradient& gradient)
{
    std::vector<RGBQUAD> colors;
    for (int band = 0; band < band_count; ++band)
        colors.push_back(rgb_quad(rgb_value(band_color(gradient, band))));
    return colors;
}

// Without a table of colours, which would be most of what a printer gets
static DibDraft draw_stripes(const Gradient& gradient)
{
    const bool is_downward = gradient.direction == Gradient::downward;
    DibDraft picture(is_downward ? 1 : band_count, is_downward ? band_count : 1, 24);
    for (int band = 0; picture && band < band_count; ++band)
        picture.set(is_downward ? 0 : band, is_downward ? band : 0, rgb_value(band_color(gradient, band)));
    return picture;
}

// Ellipses that all keep the same distance from the next one: the last of them is as long as the box is longer than
// wide.
static DibDraft draw_rings(const Gradient& gradient, const RECT& box)
{
    constexpr double longest_side = 400;
    const double scale = std::min(longest_side / std::max({width_of(box), height_of(box), 1}), 1.0);
    DibDraft picture(std::max(cut(width_of(box) * scale), 1), std::max(cut(height_of(box) * scale), 1), 8,
                     band_colors(gradient));
    if (!picture)
        return picture;
    const double half_width = picture.width() / 2.0, half_height = picture.height() / 2.0;
    const double step = std::min(half_width, half_height) / band_count;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            const double from_middle_x = std::abs(x + 0.5 - half_width),
                         from_middle_y = std::abs(y + 0.5 - half_height);
            int inner = 0, outer = band_count;  // the first ellipse that does not hold the pixel lies between
            while (inner < outer) {
                const int band = (inner + outer) / 2;
                const double inset = (band + 1) * step;
                if (std::hypot(from_middle_x / (half_width - inset), from_middle_y / (half_height - inset)) <= 1)
                    inner = band + 1;
                else
                    outer = band;
            }
            picture.row(y)[x] = static_cast<uint8_t>(std::min(inner, band_count - 1));
        }
    return picture;
}

// One small picture, for printer drivers repeat the clip region with each area that is drawn.
void color_paint_gradient_box(HDC dc, const RECT& box, const Gradient& gradient)
{
    DibDraft picture = gradient.direction == Gradient::to_middle ? draw_rings(gradient, box) : draw_stripes(gradient);
    if (picture)
        draw_dib_stretched(dc, picture.finish(), box);
}
