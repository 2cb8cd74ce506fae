#include "picture/shapes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

TEST(Shapes, CodesAreTakenApartAndPutTogether)
{
    struct {
        int code;
        ShapeForm form;
        ShapeFill fill;
    } cases[] = {{0, form_line, fill_none},
                 {3, form_ellipse, fill_color},
                 {5, form_rounded_rectangle, fill_none},
                 {7, form_rounded_rectangle, fill_color},
                 {13, form_circle, fill_color},
                 {155, form_rounded_rectangle, fill_gradient},
                 {99, form_freehand, fill_none},
                 {101, form_freehand, fill_color},
                 {249, form_freehand, fill_gradient}};
    for (const auto& c : cases) {
        ElementRecord shape;
        shape.strike_out = static_cast<uint8_t>(c.code);
        const ShapeCode code = ShapeCode::of(shape);
        EXPECT_EQ(code.form, c.form) << c.code;
        EXPECT_EQ(code.fill, c.fill) << c.code;
        code.put_into(shape);
        EXPECT_EQ(shape.shape_code(), c.code);
    }
}

TEST(Shapes, BoxHasRoomForHalfThePen)
{
    ElementRecord line;
    line.kind = ElementKind::shape;
    line.weight = 5;
    line.set_ends({50, 10}, {20, 30});
    shape_update_line_bounds(line);
    EXPECT_EQ(line.left, 18);
    EXPECT_EQ(line.top, 8);
    EXPECT_EQ(line.box_width, 34);
    EXPECT_EQ(line.box_height, 24);
}

TEST(Shapes, PresetsFillTheirBoxAndClose)
{
    const RECT box = {10, 20, 90, 140};
    for (int preset = 2; preset < preset_count; preset++) {
        const auto points = shape_preset_points(preset, box);
        const auto [left, right] = std::ranges::minmax(points, {}, &LabelPoint::x);
        const auto [top, bottom] = std::ranges::minmax(points, {}, &LabelPoint::y);
        EXPECT_EQ(points.front(), points.back()) << preset;
        EXPECT_EQ((std::array{left.x, top.y, right.x, bottom.y}), (std::array{10, 20, 90, 140})) << preset;
    }
}
