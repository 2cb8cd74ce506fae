#include "text/shape_presets.h"

#include <algorithm>
#include <array>

#include "support/measure.h"

// Curves of 37 points, one unit apart for each three letters
using Profile = std::array<uint8_t, 37>;
constexpr Profile long_wave_down = {8, 7,  5,  4,  3,  2,  1,  1,  0,  0,  0,  1,  1,  2,  3,  4,  5, 7, 8,
                                    9, 11, 12, 13, 14, 15, 15, 16, 16, 16, 15, 15, 14, 13, 12, 10, 9, 8};
constexpr Profile long_wave_up = {8, 9, 11, 12, 13, 14, 15, 16, 16, 16, 16, 16, 15, 14, 13, 12, 11, 9, 8,
                                  7, 5, 4,  3,  2,  1,  0,  0,  0,  0,  0,  1,  2,  3,  4,  5,  7,  8};
constexpr Profile two_waves = {10, 7, 4, 1, 0, 0, 1, 4, 7,  10, 13, 16, 19, 20, 20, 19, 16, 13, 10,
                               7,  4, 1, 0, 0, 1, 4, 7, 10, 13, 16, 19, 20, 20, 19, 16, 13, 10};
constexpr Profile bow = {20, 13, 11, 9, 7, 6, 5, 4, 3, 3, 2, 2, 1, 1, 1, 0,  0,  0, 0,
                         0,  0,  0,  1, 1, 1, 2, 2, 3, 3, 4, 5, 6, 7, 9, 11, 13, 20};
constexpr Profile steep_bow = {40, 27, 22, 18, 15, 12, 10, 8, 7, 5, 4, 3,  2,  2,  1,  1,  0,  0, 0,
                               0,  0,  1,  1,  2,  2,  3,  4, 5, 7, 8, 10, 12, 15, 18, 22, 27, 40};

using Curve = std::vector<LabelPoint>;

template <class Height>
static Curve profile_curve(const Profile& profile, int step, Height height)
{
    Curve curve;
    for (size_t i = 0; i < profile.size(); ++i)
        curve.push_back({static_cast<int>(i) * step, height(profile[i])});
    return curve;
}

struct Curves {
    Curve upper, lower;
};

static Curves band(const Profile& profile, int step, int from = 0, int sign = 1)
{
    constexpr int height = 33;
    return {profile_curve(profile, step, [=](int y) { return from + sign * y; }),
            profile_curve(profile, step, [=](int y) { return from + sign * y + height; })};
}

static Curves curves_of(int preset, int step)
{
    const int width = 50 * step;
    switch (preset) {
    case 301:  // narrows
        return {{{0, 0}, {width, 20}}, {{0, 50}, {width, 30}}};
    case 302:
        return band(long_wave_down, step);
    case 303:  // a waist
        return {profile_curve(steep_bow, step, [](int y) { return 40 - y; }),
                profile_curve(steep_bow, step, [](int y) { return 60 + y; })};
    case 304:
        return band(bow, step);
    case 305:
        return band(two_waves, step);
    case 306:  // rises
        return {{{0, 20}, {width, 0}}, {{0, 30}, {width, 10}}};
    case 307:  // falls
        return {{{0, 0}, {width, 20}}, {{0, 10}, {width, 30}}};
    case 308:
        return band(bow, step, 20, -1);
    case 309:
        return band(long_wave_up, step);
    case 310:  // a belly
        return {profile_curve(steep_bow, step, [](int y) { return y; }),
                profile_curve(steep_bow, step, [](int y) { return 100 - y; })};
    case 311:  // a roof
        return {{{0, 20}, {width / 2, 0}, {width, 20}}, {{0, 50}, {width / 2, 50}, {width, 50}}};
    default:  // widens
        return {{{0, 20}, {width, 0}}, {{0, 30}, {width, 50}}};
    }
}

static LabelPoint far_corner(const Curves& curves)
{
    LabelPoint corner;
    for (const Curve* curve : {&curves.upper, &curves.lower})
        for (const LabelPoint& point : *curve)
            corner = {std::max(corner.x, point.x), std::max(corner.y, point.y)};
    return corner;
}

ElementRecord text_give_shape(ElementRecord element, const std::string& text, int preset)
{
    const int length = static_cast<int>(text.size());
    Curves curves = curves_of(preset, std::max(3, length) / 3);
    LabelPoint size = far_corner(curves);
    if (text_has_shape_preset(element) && element.box_width > 0 && element.box_height > 0) {
        const double wider = double(element.box_width) / size.x, higher = double(element.box_height) / size.y;
        for (Curve* curve : {&curves.upper, &curves.lower})
            for (LabelPoint& point : *curve)
                point = {rounded(point.x * wider), rounded(point.y * higher)};
        size = far_corner(curves);
    }
    element.kind = ElementKind::text_shape;
    element.set_shape_preset(preset);
    element.text = text.substr(0, max_text_length);
    element.arc_amount = 0;
    element.set_style(style_arc_other_side | style_keeps_circle, false);
    element.set_style(style_transparent, true);
    element.size_kept = 1;
    element.points.set(std::move(curves.upper));
    element.points2.set(std::move(curves.lower));
    element.box_width = element.orig_width = size.x;
    element.box_height = element.orig_height = size.y;
    return element;
}
