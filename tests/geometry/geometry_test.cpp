#include <gtest/gtest.h>

#include "fixed_font.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "sample_label.h"

static std::string shown(const RECT& box)
{
    return std::to_string(box.left) + "," + std::to_string(box.top) + " - " + std::to_string(box.right) + "," +
           std::to_string(box.bottom);
}

struct GeometryTest : testing::Test {
    FixedFont font;
};

TEST_F(GeometryTest, SizesByKind)
{
    const struct {
        ElementKind kind;
        int box_width, box_height;
        double zoom;
        int width, height;
    } cases[] = {
        {ElementKind::text, 0, 0, 1, 64, 32},           {ElementKind::text, 0, 0, 3, 21, 10},
        {ElementKind::barcode, 101, 50, 2, 50, 25},     {ElementKind::text_box, 101, 51, 2, 51, 25},
        {ElementKind::edit_box, 101, 51, 2, 53, 25},    {ElementKind::polygon, 101, 51, 2, 51, 26},
        {ElementKind::picture, 1000, 500, 1, 320, 160}, {ElementKind::picture, 1000, 500, 3, 106, 53},
    };
    for (const auto& c : cases) {
        const SampleLabel label(0, c.zoom);
        const ElementRecord element = element_at(c.kind, 0, 0, c.box_width, c.box_height);
        EXPECT_EQ(geo_get_element_size(label.scene(), element).cx, c.width) << int(c.kind) << " at " << c.zoom;
        EXPECT_EQ(geo_get_element_size(label.scene(), element).cy, c.height) << int(c.kind) << " at " << c.zoom;
    }
}

TEST_F(GeometryTest, ThickShapesGrowWhenTheyAreEnlarged)
{
    const SampleLabel label(0, 0.25);
    ElementRecord element = element_at(ElementKind::shape, 0, 0, 10, 20);
    element.weight = 3;
    EXPECT_EQ(geo_get_element_size(label.scene(), element).cy, 80);
    element.weight = 4;
    EXPECT_EQ(geo_get_element_size(label.scene(), element).cy, 84);
}

TEST_F(GeometryTest, BoxesByKindAngleAndOrientation)
{
    const struct {
        ElementKind kind;
        int angle, orientation;
        double zoom;
        const char *label_box, *view_box;
    } cases[] = {
        {ElementKind::text, 0, 0, 1, "40,50 - 106,84", "40,50 - 106,84"},
        {ElementKind::text, 90, 0, 1, "40,-16 - 74,50", "40,-16 - 74,50"},
        {ElementKind::text, 180, 0, 1, "-26,16 - 40,50", "-26,16 - 40,50"},
        {ElementKind::text, 45, 0, 1, "40,4 - 110,74", "40,4 - 110,74"},
        {ElementKind::text, 90, 90, 1, "40,-16 - 74,50", "150,40 - 216,74"},
        {ElementKind::text, 0, 180, 2, "20,25 - 54,43", "96,57 - 130,75"},
        {ElementKind::barcode, 0, 0, 1, "40,50 - 100,80", "40,50 - 100,80"},
        {ElementKind::barcode, 90, 0, 1, "40,50 - 70,110", "40,50 - 70,110"},
        {ElementKind::barcode, 90, 180, 1, "40,50 - 70,110", "230,90 - 260,150"},
        {ElementKind::barcode, 0, 270, 0.5, "80,100 - 200,160", "100,400 - 160,520"},
        {ElementKind::picture, 90, 90, 1, "40,50 - 59,59", "141,40 - 150,59"},
        {ElementKind::db_picture, 90, 0, 1, "40,41 - 59,50", "40,41 - 59,50"},
        {ElementKind::edit_box, 0, 0, 1, "40,50 - 103,82", "40,50 - 103,82"},
    };
    for (const auto& c : cases) {
        const SampleLabel label(c.orientation, c.zoom);
        ElementRecord element = element_at(c.kind, 40, 50, 60, 30);
        element.angle = c.angle;
        EXPECT_EQ(shown(geo_get_element_box(label.scene(), element)), c.label_box) << int(c.kind) << " " << c.angle;
        EXPECT_EQ(shown(geo_get_element_view_box(label.scene(), element)), c.view_box)
            << int(c.kind) << " " << c.angle << " at " << c.orientation;
    }
}

TEST_F(GeometryTest, HorizontalLinesCanBeClicked)
{
    const SampleLabel label;
    ElementRecord line = element_at(ElementKind::shape, 0, 0);
    line.set_ends({10, 20}, {60, 20});
    EXPECT_EQ(shown(geo_get_element_screen_box(label.scene(), line)), "10,17 - 60,23");
}

TEST_F(GeometryTest, WhatIsMadeOnATurnedWorkAreaIsSeenWhereItWasMade)
{
    for (const int orientation : {0, 90, 180, 270}) {
        const SampleLabel label(orientation), upright;
        for (const ElementKind kind :
             {ElementKind::text, ElementKind::text_box, ElementKind::edit_box, ElementKind::barcode,
              ElementKind::picture, ElementKind::polygon, ElementKind::running_number, ElementKind::cut_picture}) {
            ElementRecord element = element_at(kind, 30, 40, 50, 20);
            element.points.set({{0, 0}, {50, 0}, {50, 20}});
            const RECT made = geo_get_element_box(upright.scene(), element);
            geo_place_rotated(label.scene(), element);
            EXPECT_EQ(shown(geo_get_element_view_box(label.scene(), element)), shown(made))
                << int(kind) << " at " << orientation;
            EXPECT_EQ(geo_add_orientation(label.view, element.angle), 0);
        }
        ElementRecord line = element_at(ElementKind::shape, 30, 40);
        line.set_ends({30, 40}, {80, 45});
        geo_place_rotated(label.scene(), line);
        const auto ends = geo_get_line_ends(label.scene(), line);
        EXPECT_EQ(shown({ends[0].x, ends[0].y, ends[1].x, ends[1].y}), "30,40 - 80,45") << orientation;
    }
}

TEST_F(GeometryTest, ABentTextBeginsAtTheLeftOfItsCircle)
{
    for (const int orientation : {0, 90, 180, 270}) {
        const SampleLabel label(orientation);
        ElementRecord element = element_at(ElementKind::text, 60, 90);
        element.arc_amount = 1, element.arc_radius = 18;  // and 32 units of letters
        geo_place_rotated(label.scene(), element);
        EXPECT_EQ(shown(geo_get_box_on_circle(label.scene(), element)), "60,40 - 160,140") << orientation;
    }
}

TEST_F(GeometryTest, ABentTextTakesHalfOfItsCircleWhateverWayTheLabelIsSeen)
{
    for (const int orientation : {0, 90, 180, 270})
        for (const int style : {0, +style_arc_other_side, +style_mirrored}) {
            const SampleLabel label(orientation);
            ElementRecord text = element_at(ElementKind::text, 60, 90);
            text.arc_amount = 1, text.arc_radius = 18;
            text.sub_kind = 1 | sub_kind_second_text;  // also an input field
            text.style_flags = static_cast<uint8_t>(style);
            ElementRecord stored = text;
            geo_place_rotated(label.scene(), stored);
            EXPECT_EQ(shown(geo_get_box_on_circle(label.scene(), stored)),
                      style == style_arc_other_side ? "60,90 - 160,140" : "60,40 - 160,90")
                << orientation << ' ' << style;
            EXPECT_EQ(text, geo_as_seen(label.scene(), stored)) << orientation;
        }
}

TEST_F(GeometryTest, PlacesOnTheTurnedLabel)
{
    SampleLabel label(90);
    label.document.format.label_height = 300.5 / units_per_mm;
    geo_apply_label_size(label.document, label.view);
    ElementRecord text = element_at(ElementKind::text, 10, 20);
    geo_place_rotated(label.scene(), text);
    EXPECT_EQ(text.left, 20);
    EXPECT_EQ(text.top, 290);
    EXPECT_EQ(text.angle, 90);

    WorkArea area = {0, 10, 20, 100, 50};
    geo_place_rotated(SampleLabel(90).scene(), area);
    EXPECT_EQ(area, (WorkArea{0, 20, 90, 50, 100}));
}

TEST_F(GeometryTest, AnglesOnTheWorkArea)
{
    const struct {
        int angle, orientation, seen;
    } cases[] = {{350, 90, 260}, {300, 180, 120}, {400, 0, 40}, {90, 90, 0}, {0, 270, 90}};
    for (const auto& c : cases)
        EXPECT_EQ(geo_add_orientation(SampleLabel(c.orientation).view, c.angle), c.seen) << c.angle;
}

TEST_F(GeometryTest, MirroredPolygons)
{
    const SampleLabel label;
    ElementRecord polygon = element_at(ElementKind::polygon, 5, 5);
    polygon.points.set({{0, 0}, {10, 7}, {100, 30}});
    polygon.set_style(style_mirrored, true);
    EXPECT_EQ(geo_get_polygon_points(label.scene(), polygon)[1].x, 5 + 90);
    polygon.set_style(style_mirrored, false);
    polygon.angle = 90;
    const POINT turned = geo_get_polygon_points(label.scene(), polygon)[1];
    EXPECT_EQ(turned.x, 5 + 7);
    EXPECT_EQ(turned.y, 5 + 90);
}
