#include "overlays/sheet_rules.h"

#include <gtest/gtest.h>

#include "doc/spine_lines.h"
#include "overlays/cut_marks.h"
#include "render/sheet_picture.h"

static SheetFormat sheet(const char* code, int columns, int rows)
{
    SheetFormat format;
    format.code = code;
    format.sheet_width = 210, format.sheet_height = 297;
    format.label_width = 117, format.label_height = 50;
    format.left_offset = 10, format.top_offset = 20, format.pitch_x = 80, format.pitch_y = 60;
    format.columns = columns, format.rows = rows;
    return format;
}

TEST(SheetRules, LabelsLieInTheirGridOrWhereTheProductHasThem)
{
    struct Case {
        const char* code;
        int columns, rows, label;
        double x, y;
    };
    const Case cases[] = {
        {"iv", 2, 5, 3, 90, 80},   // second row, second column
        {"C1", 1, 3, 1, 10, 80},   // the second disc lies below the first
        {"C1", 1, 3, 2, 90, 50},   // the third beside both
        {"cd", 1, 3, 2, 10, 140},  // codes keep their case
        {"Cb", 1, 2, 1, 90, 80},   // two discs, staggered
        {"*`", 1, 2, 1, 90, 80},
    };
    for (const Case& c : cases) {
        const PointMm place = ovl_get_label_position(sheet(c.code, c.columns, c.rows), c.label);
        EXPECT_EQ(place.x, c.x) << c.code << c.label;
        EXPECT_EQ(place.y, c.y) << c.code << c.label;
    }
}

// A label is found under its own middle however the sheet is turned.
TEST(SheetRules, ClickFindsTheLabelThatIsDrawnThere)
{
    const SheetFormat format = sheet("C1", 1, 3);
    for (const int orientation : {0, 90, 180, 270})
        for (int label = 0; label < 3; ++label) {
            const SheetView view = {{15, 20}, 0.7, orientation};
            const RECT box = ovl_get_label_rect(view, format, label);
            const POINT middle = {(box.left + box.right) / 2, (box.top + box.bottom) / 2};
            EXPECT_EQ(ovl_label_at(view, format, middle), label) << orientation;
            EXPECT_EQ(ovl_label_at(view, format, {5, 5}), -1);
        }
}

TEST(SheetRules, PointsOnABorderAreOutsideAPart)
{
    const SheetFormat format = sheet("Cb", 1, 2);  // its first part lies at 138, 24.5 and has 6 x 118 mm
    const SheetView view = {{10, 10}, 1};
    EXPECT_EQ(ovl_part_at(view, format, {149, 35}), 0);
    EXPECT_EQ(ovl_part_at(view, format, {148, 35}), -1);
    EXPECT_EQ(ovl_part_at(view, format, {154, 35}), -1);
    EXPECT_EQ(ovl_part_at(view, sheet("iv", 1, 2), {149, 35}), -1);
}

TEST(SheetRules, TurnedSheetKeepsTheLabelInsideThePaper)
{
    const SheetFormat format = sheet("iv", 1, 1);
    const RECT turned = ovl_get_label_rect({{0, 0}, 1, 90}, format, 0);
    EXPECT_EQ(turned.left, 297 - 20 - 50);  // the top edge lies on the right
    EXPECT_EQ(turned.top, 10);
    EXPECT_EQ(turned.right - turned.left, 50);
}

TEST(CutMarks, StayAwayFromTheLabelsAndReachTheEdge)
{
    SheetFormat format = sheet("iv", 1, 1);
    format.label_width = 90;
    const std::vector<CutMark> expected = {{10, 0, 10, 15}, {10, 75, 10, 297},  {100, 0, 100, 15}, {100, 75, 100, 297},
                                           {0, 20, 5, 20},  {105, 20, 210, 20}, {0, 70, 5, 70},    {105, 70, 210, 70}};
    EXPECT_EQ(cut_marks(format, {}), expected);
    SheetFormat narrow = format;
    narrow.left_offset = 6;
    EXPECT_EQ(cut_marks(narrow, {})[4], (CutMark{0, 20, 6, 20})) << "where the printer reaches";
    const std::vector<CutMark> behind = {
        {200, 0, 200, 15}, {200, 75, 200, 297}, {110, 0, 110, 15}, {110, 75, 110, 297}};
    EXPECT_EQ(cut_marks(format, {.back_side = true}), behind);
    EXPECT_TRUE(cut_marks(sheet("C1", 1, 3), {}).empty());  // they would cross the third disc
}

TEST(CutMarks, EndBeforeTheStripsBesideADisc)
{
    SheetFormat format = sheet("uI", 1, 2);
    format.left_offset = 46, format.top_offset = 16;
    format.label_width = format.label_height = 117;
    for (const double moved_mm : {0, 2}) {  // as the printer feeds the sheet
        format.pitch_y = 149 + moved_mm;
        SheetView view;
        view.part_shifts.resize(12, {0, moved_mm});
        const std::vector<CutMark> marks = cut_marks(format, view);
        EXPECT_FALSE(marks.empty());
        for (const CutMark& mark : marks)
            for (int part = 6; part < 12; ++part) {
                const RECT strip = ovl_get_part_rect(view, format, part);
                EXPECT_FALSE(mark.x1 < strip.right && mark.x2 > strip.left && mark.y1 < strip.bottom &&
                             mark.y2 > strip.top)
                    << mark.x1 << ", " << mark.y1;
            }
    }
}

// "0011--": the label with which each part goes, - = none
TEST(Parts, GoWithTheLabelsInTheirOrder)
{
    const struct {
        const char* code;
        int columns, rows;
        const char* labels;
    } cases[] = {{"uI", 1, 2, "000000111111"}, {"Cb", 1, 2, "0011"},   {"$N", 1, 2, "0011"},
                 {"CM", 1, 3, "---"},          {"+5", 2, 3, "012345"}, {"+8", 4, 2, "----01234567----"}};
    for (const auto& c : cases) {
        const SheetFormat format = sheet(c.code, c.columns, c.rows);
        std::string labels;
        for (int part = 0; part < static_cast<int>(fmt_product(format.code).parts.size()); ++part) {
            const int label = ovl_label_of_part(format, part);
            labels += label < 0 ? '-' : static_cast<char>('0' + label);
            EXPECT_EQ(ovl_part_like(format, part, std::max(label, 0)), label < 0 ? -1 : part) << c.code << part;
        }
        EXPECT_EQ(labels, c.labels) << c.code;
    }
}

TEST(SpineGuides, FollowTheProductOrTheDocument)
{
    struct Case {
        const char* code;
        int variant;
        size_t lines;
        SpineLine first;
    };
    const Case cases[] = {
        {"iv", -1, 0, {}},
        {"iv", 0, 0, {}},
        {"iv", 6, 6, {70, 10, 70, 50}},
        {"bP", 2, 4, {71, -2, 71, 62}},       // fixed by the product
        {"bU", 1, 2, {66.5, 30, 120.5, 30}},  // along the middle, in two pieces
        {"bT", 1, 4, {66.5, 20, 120.5, 20}},
    };
    for (const Case& c : cases) {
        const auto lines = doc_spine_lines(c.code, c.variant, 290, 60);
        ASSERT_EQ(lines.size(), c.lines) << c.code;
        if (!lines.empty()) {
            EXPECT_EQ(lines[0], c.first) << c.code;
        }
    }
    const SpineLine upright = doc_spine_lines("bP", 4, 60, 290)[0];
    EXPECT_EQ(upright, (SpineLine{-2, 71, 62, 71}));

    Document label;
    label.format.code = "bP", label.guide_variant = 4;
    label.format.label_width = 290, label.format.label_height = 60;
    label.format.surface_margin_x = 20, label.format.surface_margin_y = 10;
    EXPECT_EQ(doc_spine_lines(label)[0], (SpineLine{81, 3, 81, 67})) << "they stay on the label, not on its surface";
}
