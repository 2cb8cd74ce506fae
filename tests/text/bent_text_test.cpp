#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "text/bent_outline.h"
#include "text/shape_presets.h"
#include "text/text_shape.h"

static const std::vector<LabelPoint> level = {{0, 0}, {50, 0}, {100, 0}}, hill = {{0, 50}, {50, 20}, {100, 50}};

TEST(BentText, FollowsBothCurves)
{
    const TextBand band(level, hill, TextBand::along_curve);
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
        EXPECT_EQ(band.at(c.along, c.down), c.place) << c.along << " " << c.down;
}

TEST(BentText, CurvesFromFilesWithoutExtentDoNoHarm)
{
    const std::vector<LabelPoint> nowhere = {{7, 7}, {7, 7}, {7, 7}};
    EXPECT_EQ(TextBand(nowhere, nowhere, TextBand::along_curve).at(0.5, 0.5), (CurvePoint{7, 7}));
    EXPECT_EQ(text_curve_below(nowhere, 10)[1], (LabelPoint{7, 17}));
}

// The least width that a tenth of a text gets, as a part of what it would have in a straight one
static double narrowest_letter(const ElementRecord& shape, TextBand::Share share)
{
    const TextBand band(*shape.points, *shape.points2, share);
    double narrowest = 1;
    for (int letter = 0; letter < 10; ++letter) {
        const CurvePoint from = band.at(letter / 10.0, 0.5), to = band.at((letter + 1) / 10.0, 0.5);
        narrowest = std::min(narrowest, std::hypot(to.x - from.x, to.y - from.y) * 10 / shape.box_width);
    }
    return narrowest;
}

TEST(BentText, NoFormSqueezesALetter)
{
    for (int preset = first_shape_preset; preset <= last_shape_preset; ++preset)
        for (const char* text : {"Honig", "Bl\xFCtenhonig", "Feinster Bl\xFCtenhonig vom Bodensee"})
            EXPECT_GT(narrowest_letter(text_give_shape({}, text, preset), TextBand::along_width), 0.9)
                << preset << ' ' << text;
}

TEST(BentText, StandsUprightOnItsLineWhereThatIsSteep)
{
    constexpr int height = 20;
    ElementRecord text, line;
    text.text = "Am Fluss";
    line.kind = ElementKind::polygon, line.left = 30, line.top = 40, line.box_width = 200, line.box_height = 100;
    line.points.set({{0, 0}, {50, 0}, {100, 0}, {100, 50}, {100, 100}, {150, 100}, {200, 100}});
    const ElementRecord shape = text_make_shape_from_freehand_line(text, line, height);
    for (size_t i = 0; i < shape.points->size(); ++i) {
        const LabelPoint above = shape.points->at(i), below = shape.points2->at(i), drawn = line.points->at(i);
        EXPECT_NEAR(std::hypot(below.x - above.x, below.y - above.y), height, 1) << i;
        EXPECT_EQ(shape.left + above.x, line.left + drawn.x) << "the line stays";
        EXPECT_EQ(shape.top + above.y, line.top + drawn.y);
    }
    EXPECT_EQ(shape.points->at(3).x - shape.points2->at(3).x, height) << "beside the steep part";
    EXPECT_GT(narrowest_letter(shape, TextBand::along_curve), 0.5);
}

TEST(BentText, KeepsItsLettersApartOnSharpBends)
{
    constexpr int height = 72;
    std::vector<LabelPoint> waves;
    for (int i = 0; i < 110; ++i)
        waves.push_back({i * 5, static_cast<int>(170 * std::sin(i / 11.0))});
    const TextBand band(waves, text_curve_below(waves, height), TextBand::along_curve);
    for (int letter = 0; letter < 24; ++letter) {
        const auto way = [&](double down) {
            const CurvePoint from = band.at(letter / 24.0, down), to = band.at((letter + 1) / 24.0, down);
            return CurvePoint{to.x - from.x, to.y - from.y};
        };
        EXPECT_GT(way(0).x * way(1).x + way(0).y * way(1).y, 0) << letter;
        const CurvePoint top = band.at(letter / 24.0, 0), foot = band.at(letter / 24.0, 1);
        EXPECT_NEAR(std::hypot(foot.x - top.x, foot.y - top.y), height, 2);
    }
}

TEST(BentText, TakesThePlaceOfTheLineAndTheLookOfTheText)
{
    ElementRecord text, line;
    text.kind = ElementKind::text, text.text = "Am Fluss", text.color = RGB(0, 0, 200);
    line.kind = ElementKind::polygon, line.left = 30, line.top = 40, line.box_width = 100;
    line.points.set(level);
    const ElementRecord shape = text_make_shape_from_freehand_line(text, line, 20);
    EXPECT_EQ(shape.kind, ElementKind::text_shape);
    EXPECT_EQ(shape.text, " Am Fluss ");
    EXPECT_EQ(shape.color, RGB(0, 0, 200));
    EXPECT_TRUE(shape.has_style(style_transparent)) << "what lies below shows between its letters";
    EXPECT_EQ(shape.left, 30);
    EXPECT_EQ(shape.box_height, 20);
    EXPECT_EQ(*shape.points2, (std::vector<LabelPoint>{{0, 20}, {50, 20}, {100, 20}}));
}
