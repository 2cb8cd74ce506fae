#include "geometry/label_shape.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <vector>

#include "geometry/element_box.h"
#include "geometry/orientation.h"

// New elements of several sizes on a label, however it is turned
class LabelShape : public testing::TestWithParam<int> {
protected:
    LabelShape() { view.orientation = GetParam(); }

    void use_format(int shape_code, double width, double height, double inner_diameter = 0)
    {
        SheetFormat& format = document.format;
        format.shape_code = static_cast<int16_t>(shape_code);
        format.label_width = width, format.label_height = height, format.inner_diameter = inner_diameter;
    }
    RECT place_of_new(int width, int height)  // as it is seen, label units
    {
        ElementRecord element;
        element.kind = ElementKind::barcode;
        element.box_width = width, element.box_height = height;
        const RECT room = geo_get_room_for_new(document, geo_unit_view(document, view.orientation));
        element.move_to({room.left + 1, room.top + 1});
        geo_place_rotated(scene(), element);
        geo_leave_cut_corner(scene(), {&element, 1});
        return geo_get_element_view_box({document, geo_unit_view(document, view.orientation)}, element);
    }
    Scene scene() const { return {document, view}; }

    Document document;
    View view;
};
INSTANTIATE_TEST_SUITE_P(AllWays, LabelShape, testing::Values(0, 90, 180, 270));

TEST_P(LabelShape, NewElementsLieOnRoundLabelsBesideTheirHole)
{
    for (const auto& [shape, width_mm, height_mm, hole_mm] : std::vector<std::array<int, 4>>{
             {shape_round, 40, 40, 0}, {shape_round, 64, 42, 0}, {shape_ring, 117, 117, 41}, {shape_ring, 78, 78, 20}})
        for (const SIZE size : {SIZE{10, 10}, SIZE{80, 12}, SIZE{20, 60}}) {
            SCOPED_TRACE(testing::Message()
                         << width_mm << " mm, hole " << hole_mm << ", " << size.cx << " x " << size.cy);
            use_format(shape, width_mm, height_mm, hole_mm);
            const View seen = geo_unit_view(document, GetParam());
            const double across = seen.shown_width_px() / 2.0, down = seen.shown_height_px() / 2.0;
            const RECT box = place_of_new(size.cx, size.cy);
            for (const POINT corner : {POINT{box.left, box.top}, POINT{box.right, box.top}, POINT{box.left, box.bottom},
                                       POINT{box.right, box.bottom}}) {
                const double x = corner.x - across, y = corner.y - down;
                EXPECT_LT(std::hypot(x / across, y / down), 1.02);
                EXPECT_GT(std::hypot(x, y), hole_mm / 2.0 * units_per_mm - 1);
            }
            EXPECT_LT(box.left + box.top, across + down - size.cx) << "no farther than it takes";
        }
}

TEST_P(LabelShape, NewElementsStayInACornerThatIsThere)
{
    use_format(shape_rectangle, 85, 54);
    const RECT box = place_of_new(100, 20);
    EXPECT_NEAR(box.left, 1, 1);
    EXPECT_NEAR(box.top, 1, 1);
}

TEST_P(LabelShape, NewElementsBeginOnTheLabelAndNotBeyondItsEdge)
{
    use_format(shape_round, 60, 60);
    const RECT on_label = place_of_new(40, 12);
    document.format.surface_margin_x = document.format.surface_margin_y = 4;
    const RECT on_enlarged = place_of_new(40, 12);
    EXPECT_NEAR(on_enlarged.left - on_label.left, 2 * units_per_mm, 1);
    EXPECT_NEAR(on_enlarged.top - on_label.top, 2 * units_per_mm, 1);
}

TEST_P(LabelShape, WhatCoversADiscLiesInItsMiddle)
{
    use_format(shape_ring, 117, 117, 41);
    const View seen = geo_unit_view(document, GetParam());
    const RECT box = place_of_new(400, 400);
    EXPECT_NEAR(box.left + box.right, seen.shown_width_px(), 2);
    EXPECT_NEAR(box.top + box.bottom, seen.shown_height_px(), 2);
}
