#include "kits/imaging/effects.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_transform.h"
#include "kits/imaging/effect_functions.h"

static Dib change_contrast(const Dib& dib, int value) { return pic_contrast_dib(dib, value * 5); }
static Dib change_brightness(const Dib& dib, int value) { return pic_brighten_dib(dib, value * 5); }
static Dib invert(const Dib& dib, int) { return pic_invert_dib(dib); }
static Dib make_grey(const Dib& dib, int) { return pic_make_grey_dib(dib); }

// In the order of Effect
constexpr Dib (*functions[])(const Dib& dib, int value) = {
    change_contrast, change_brightness, raise_histogram_contrast,
    sharpen,         change_saturation, turn_hue,
    correct_gamma,   solarize,          make_mosaic,
    posterize,       paint_in_oil,      median_of_pixels,
    average_pixels,  make_halftone,     shear,
    invert,          make_grey,         apply_spatial_filter,
};

// The changed picture where the mask is black, else the old one
static Dib through_mask(const Dib& old, const Dib& changed, const Dib& mask)
{
    DibDraft draft(pic_convert_dib(old, 24));
    if (!draft || !changed)
        return {};
    for (int y = 0; y < draft.height(); y++)
        for (int x = 0; x < draft.width(); x++)
            if (mask.value(x, y) == 0)
                draft.set(x, y, rgb_value(changed.color(x, y)));
    return draft.finish();
}

Dib pic_apply_effect(const Dib& dib, Effect effect, int value, const Dib& mask)
{
    if (!dib)
        return {};
    const Dib changed = functions[static_cast<int>(effect)](dib, value);
    return mask && effect != Effect::shear ? through_mask(dib, changed, mask) : changed;
}

// Dots that grow with the darkness, in rows that are turned by the angle
Dib make_halftone(const Dib& dib, int degrees)
{
    constexpr double dot_distance = 6, turn = 2 * M_PI / dot_distance;
    const double sine = std::sin(degrees * M_PI / 180) * turn, cosine = std::cos(degrees * M_PI / 180) * turn;
    const Dib grey = pic_make_grey_dib(dib);
    DibDraft draft(dib.width(), dib.height(), 1);
    if (!grey || !draft)
        return {};
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++) {
            const double height = std::cos(x * cosine + y * sine) + std::cos(y * cosine - x * sine);  // -2 to 2
            draft.set(x, y, GetGValue(grey.color(x, y)) > 127.5 + height * 63.5);
        }
    return draft.finish();
}

Dib shear(const Dib& dib, int degrees)
{
    const double step = std::tan(degrees * M_PI / 180);
    const auto shift = [&](int y) {  // of a row; the upper ones go to the right when the angle is above 0
        return static_cast<int>(std::lround(step > 0 ? step * (dib.height() - 1 - y) : -step * y));
    };
    DibDraft draft = DibDraft::like(dib, dib.width() + std::max(shift(0), shift(dib.height() - 1)), dib.height());
    if (!draft)
        return {};
    const uint32_t white = draft.nearest(RGB(255, 255, 255));
    for (int y = 0; y < draft.height(); y++)
        for (int x = 0; x < draft.width(); x++) {
            const int from = x - shift(y);
            draft.set(x, y, from >= 0 && from < dib.width() ? dib.value(from, y) : white);
        }
    return draft.finish();
}

Dib pic_trim_dib(const Dib& dib)
{
    RECT drawn = {dib.width(), dib.height(), 0, 0};
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++)
            if (dib.color(x, y) != RGB(255, 255, 255))
                drawn = {std::min<LONG>(drawn.left, x), std::min<LONG>(drawn.top, y),
                         std::max<LONG>(drawn.right, x + 1), std::max<LONG>(drawn.bottom, y + 1)};
    return drawn.right ? pic_crop_dib(dib, drawn) : dib;
}

Dib pic_turn_clockwise(const Dib& dib, int angle, bool enlarge)
{
    const Dib turned = pic_rotate_dib(dib, -angle / 100.0);
    if (!turned || enlarge)
        return turned;
    DibDraft draft = DibDraft::like(turned, dib.width(), dib.height());
    if (!draft)
        return {};
    const uint32_t white = draft.nearest(RGB(255, 255, 255));
    const int left = (turned.width() - dib.width()) / 2, top = (turned.height() - dib.height()) / 2;
    for (int y = 0; y < dib.height(); y++)
        for (int x = 0; x < dib.width(); x++) {
            const bool is_covered =
                x + left >= 0 && y + top >= 0 && x + left < turned.width() && y + top < turned.height();
            draft.set(x, y, is_covered ? turned.value(x + left, y + top) : white);
        }
    return draft.finish();
}

Dib pic_combine_dibs(const Dib& dib, const Dib& other, bool is_repeated)
{
    DibDraft draft(pic_convert_dib(dib, 24));
    const Dib ground = is_repeated ? other : pic_resize_dib(other, dib.width(), dib.height(), Scaling::smooth);
    if (!draft || !ground)
        return {};
    for (int y = 0; y < draft.height(); y++) {
        uint8_t* to = draft.row(y);
        for (int x = 0; x < draft.width(); x++, to += 3) {
            const uint32_t value = rgb_value(ground.color(x % ground.width(), y % ground.height()));
            for (int i = 0; i < 3; i++)
                to[i] = static_cast<uint8_t>(to[i] * (value >> i * 8 & 255) / 255);
        }
    }
    return draft.finish();
}
