#include <gtest/gtest.h>

#include "text/bent_outline.h"
#include "text/text_shape.h"

static const std::vector<LabelPoint> level = {{0, 0}, {100, 0}}, hill = {{0, 50}, {50, 20}, {100, 50}};

TEST(BentText, FollowsBothCurves)
{
    const Curve upper(level), lower(hill);
    struct Case {
        double along, down;
        CurvePoint place;
    };
    const Case cases[] = {
        {0, 0, {0, 0}},      {1, 0, {100, 0}},        {0.5, 0, {50, 0}},
        {0.5, 1, {50, 20}},  {0.25, 0.5, {25, 17.5}}, {-0.2, 1, {0, 50}},  // letters that lean out keep to the end
        {1.5, 1, {100, 50}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(text_bend_point(upper, lower, c.along, c.down), c.place) << c.along << " " << c.down;
}

TEST(BentText, CurvesFromFilesWithoutExtentDoNoHarm)
{
    const std::vector<LabelPoint> nowhere = {{7, 7}, {7, 7}, {7, 7}};
    const Curve curve(nowhere);
    EXPECT_EQ(curve.at(0.5), (CurvePoint{7, 7}));
}

TEST(BentText, TakesThePlaceOfTheLineAndTheLookOfTheText)
{
    ElementRecord text, line;
    text.kind = ElementKind::text, text.text = "Am Fluss", text.color = RGB(0, 0, 200);
    line.kind = ElementKind::polygon, line.left = 30, line.top = 40, line.box_height = 10;
    line.points.set(hill);
    const ElementRecord shape = text_make_shape_from_freehand_line(text, line, 20);
    EXPECT_EQ(shape.kind, ElementKind::text_shape);
    EXPECT_EQ(shape.text, " Am Fluss ");
    EXPECT_EQ(shape.color, RGB(0, 0, 200));
    EXPECT_TRUE(shape.has_style(style_transparent)) << "what lies below shows between its letters";
    EXPECT_EQ(shape.left, 30);
    EXPECT_EQ(shape.box_height, 30);
    ASSERT_TRUE(shape.points2);
    EXPECT_EQ(shape.points2->at(1), (LabelPoint{50, 40}));
    EXPECT_EQ(shape.points->at(1), (LabelPoint{50, 20}));  // the upper curve stays
    EXPECT_EQ(shape.points2->back(), (LabelPoint{100, 70}));
}
