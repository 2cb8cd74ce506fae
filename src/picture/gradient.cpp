#include "picture/gradient.h"

#include <algorithm>
#include <utility>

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

// The last band comes near the second colour but does not reach it
static int band_channel(int first, int second, int band)
{
    return band == 0 ? first : std::max(0, cut(first + band * (second - first) / 240.0 - 1));
}

static UniqueBrush band_brush(const Gradient& gradient, int band)
{
    const COLORREF a = gradient.first, b = gradient.second;
    return UniqueBrush(CreateSolidBrush(RGB(band_channel(GetRValue(a), GetRValue(b), band),
                                            band_channel(GetGValue(a), GetGValue(b), band),
                                            band_channel(GetBValue(a), GetBValue(b), band))));
}

static void paint_stripes(HDC dc, const RECT& box, const Gradient& gradient)
{
    const bool is_downward = gradient.direction == Gradient::downward;
    const int start = is_downward ? box.top : box.left, length = is_downward ? height_of(box) : width_of(box);
    for (int band = 0; band < band_count; ++band) {
        RECT stripe = box;
        LONG &from = is_downward ? stripe.top : stripe.left, &to = is_downward ? stripe.bottom : stripe.right;
        from = start + MulDiv(length, band, band_count), to = start + MulDiv(length, band + 1, band_count);
        if (from < to)
            FillRect(dc, &stripe, band_brush(gradient, band).get());
    }
}

static void paint_rings(HDC dc, const RECT& box, const Gradient& gradient)
{
    const Selected no_outline(dc, GetStockObject(NULL_PEN));
    const double step = std::min(width_of(box), height_of(box)) / 2 / double(band_count);
    FillRect(dc, &box, band_brush(gradient, 0).get());
    for (int band = 0; band < band_count; ++band) {
        const int inset = cut((band + 1) * step);
        const UniqueBrush brush = band_brush(gradient, band);
        const Selected selected(dc, brush.get());
        Ellipse(dc, box.left + inset, box.top + inset, box.right - inset + 1, box.bottom - inset + 1);
    }
}

void color_paint_gradient_box(HDC dc, const RECT& box, const Gradient& gradient)
{
    (gradient.direction == Gradient::to_middle ? paint_rings : paint_stripes)(dc, box, gradient);
}
