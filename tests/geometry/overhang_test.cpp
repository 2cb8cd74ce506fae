#include "geometry/overhang.h"

#include <gtest/gtest.h>

#include "barcode/series_type.h"
#include "fixed_font.h"
#include "geometry/aligning.h"
#include "geometry/seen_place.h"
#include "geometry/stacking.h"
#include "geometry/turning.h"
#include "sample_label.h"

static ElementRecord number_series(int type, const char* first, int count)
{
    ElementRecord series = element_at(ElementKind::running_number, 0, 0, 100, 40);
    series.sub_kind = type;
    series.source = series.text = first;
    series.series_count = count, series.series_step = 1;
    return series;
}

class OverhangTest : public testing::TestWithParam<int> {
protected:
    FixedFont font;
    SampleLabel label{GetParam()};
    int width = label.view.shown_width_px();
};

TEST_P(OverhangTest, TellsEachSideAndTheRoomOnTheOthers)
{
    ElementRecord picture = element_at(ElementKind::picture, 0, 0, 313, 313);  // 100 units
    geo_set_seen_place(label.scene(), picture, {-7, 20});
    Overhang out = geo_get_overhang(label.scene(), picture);
    EXPECT_EQ(7, out.left);
    EXPECT_EQ(-20, out.top);
    EXPECT_EQ(93 - width, out.right);
    EXPECT_FALSE(geo_lies_on_label(label.scene(), picture));

    EXPECT_TRUE(geo_bring_onto_label(label.scene(), picture));
    EXPECT_EQ(0, geo_get_seen_place(label.scene(), picture).x);
    EXPECT_EQ(20, geo_get_seen_place(label.scene(), picture).y);

    label.document.set_work_area({0, 10, 10, 150, 150});
    geo_set_seen_place(label.scene(), picture, {0, 0});
    EXPECT_FALSE(geo_lies_on_label(label.scene(), picture)) << "outside the work area";
    EXPECT_TRUE(geo_bring_onto_label(label.scene(), picture));
    picture.set_state(state_may_leave_label, true);
    geo_set_seen_place(label.scene(), picture, {-70, 20});
    EXPECT_TRUE(geo_lies_on_label(label.scene(), picture));
}

TEST_P(OverhangTest, LettersStayOnTheLabelWherePicturesReachBeyondTheCut)
{
    label.document.format.surface_margin_x = label.document.format.surface_margin_y = 20 / units_per_mm;
    geo_apply_label_size(label.document, label.view);
    ElementRecord picture = element_at(ElementKind::picture, 0, 0, 313, 313),
                  text = element_at(ElementKind::text, 0, 0);
    for (ElementRecord* element : {&picture, &text}) {
        geo_place_rotated(label.scene(), *element);
        geo_set_seen_place(label.scene(), *element, {0, 0});
    }
    EXPECT_TRUE(geo_lies_on_label(label.scene(), picture));
    EXPECT_FALSE(geo_lies_on_label(label.scene(), text));
    EXPECT_TRUE(geo_bring_onto_label(label.scene(), text));
    EXPECT_EQ(10, geo_get_seen_place(label.scene(), text).x);
    EXPECT_EQ(10, geo_get_seen_place(label.scene(), text).y);
}

TEST_P(OverhangTest, SeriesNeedRoomForTheirLongestNumber)
{
    ElementRecord series = number_series(series_text, "8", 93);  // "NR 8" is 64 units wide, "NR 100" 96
    series.prefix = "NR ", series.text = "NR 8";
    series.move_to({width - 80, 20});
    geo_place_rotated(label.scene(), series);
    ElementRecord single = series;
    single.series_count = 1;
    EXPECT_TRUE(geo_lies_on_label(label.scene(), single));
    EXPECT_FALSE(geo_lies_on_label(label.scene(), series));

    EXPECT_TRUE(geo_bring_onto_label(label.scene(), series));
    label.document.elements() = {series};
    EXPECT_FALSE(geo_shift_selection(label.document, label.view, {0}, {1, 0}));
    EXPECT_TRUE(geo_shift_selection(label.document, label.view, {0}, {-1, 0}));
    EXPECT_TRUE(geo_shift_selection(label.document, label.view, {0}, {1, 0}));
}

TEST_P(OverhangTest, LongNamesOfColumnsTakeNoRoomFromTheirValues)
{
    const auto lies_at = [&](const char* name, FieldAlign align, int left) {
        ElementRecord field = element_at(ElementKind::db_field, left, 20);
        field.text = name, field.set_alignment(align);
        geo_place_rotated(label.scene(), field);
        return geo_lies_on_label(label.scene(), field);
    };
    constexpr const char *long_name = "ARTIKELBEZEICHNUNG", *short_name = "ORT";  // 288 and 48 units
    for (const char* name : {long_name, "STIMMEN"}) {
        EXPECT_TRUE(lies_at(name, field_left, width - 80)) << name;
        EXPECT_FALSE(lies_at(name, field_left, width - 40)) << name;
    }
    EXPECT_FALSE(lies_at(long_name, field_left, -20));
    EXPECT_TRUE(lies_at(long_name, field_right, -200));
    EXPECT_FALSE(lies_at(long_name, field_right, -240));
    EXPECT_FALSE(lies_at(short_name, field_left, width - 40));

    ElementRecord dropped = element_at(ElementKind::db_field, 0, 0);
    dropped.text = "WEINGUT", dropped.set_alignment(field_left);  // 112 units
    ElementColumn column = {{width - 70, 20}};
    EXPECT_TRUE(geo_add_to_column(label.scene(), column, dropped));
    EXPECT_NEAR(geo_get_seen_place(label.scene(), dropped).x, width - 112, 2) << "all of it, since it has room";
}

TEST(Overhang, BarcodesOfMoreDigitsAreWider)
{
    const SampleLabel label;
    ElementRecord series = number_series(series_code39, "8", 3);
    series.move_to({195, 20});  // 100 of 300 units
    EXPECT_FALSE(geo_lies_on_label(label.scene(), series));
    series.series_count = 2;
    EXPECT_TRUE(geo_lies_on_label(label.scene(), series));
}

TEST_P(OverhangTest, WhatSticksOutMayChangeButNotGoFarther)
{
    ElementRecord text = element_at(ElementKind::text, 0, 0);  // 64 units wide
    text.move_to({width - 50, 20});
    geo_place_rotated(label.scene(), text);
    ElementRecord longer = text, shorter = text;
    longer.text += "e", shorter.text = "abc";
    EXPECT_TRUE(geo_stays_on_label(label.scene(), text, text));
    EXPECT_TRUE(geo_stays_on_label(label.scene(), text, shorter));
    EXPECT_FALSE(geo_stays_on_label(label.scene(), text, longer));

    ElementRecord field = element_at(ElementKind::db_field, width - 80, 20);
    field.text = "BEZEICHNUNG", field.set_alignment(field_left);  // 176 units
    geo_place_rotated(label.scene(), field);
    ElementRecord smaller = field;
    smaller.text = "BEZEICHN";  // 128 units, as in smaller letters
    EXPECT_TRUE(geo_stays_on_label(label.scene(), field, smaller));
    geo_set_seen_place(label.scene(), smaller, {width - 20, 20});
    EXPECT_FALSE(geo_stays_on_label(label.scene(), field, smaller));
}

// A label of 300 units: the pen reaches to both sides, and its outermost part shall be seen.
TEST_P(OverhangTest, ThickLinesNeedRoomForTheirPen)
{
    constexpr struct {
        int width, x;
        bool fits;
    } cases[] = {{1, 0, true}, {5, 1, false}, {5, 4, true}, {5, 297, false}, {0, 2, true}, {0, 1, false}};
    for (const auto& [pen, x, fits] : cases) {
        ElementRecord line = element_at(ElementKind::shape, 0, 0);
        line.weight = pen;
        line.set_ends({x, 50}, {50, 50});
        EXPECT_EQ(fits, geo_line_lies_on_label(label.scene(), line)) << pen << " at " << x;
    }
}

TEST_P(OverhangTest, SeriesGoToTheEdgeWithTheirLongestNumber)
{
    ElementRecord series = number_series(series_text, "8", 93);
    geo_place_rotated(label.scene(), series);
    geo_set_seen_place(label.scene(), series, {width - 40, 20});
    label.document.elements() = {series};
    EXPECT_TRUE(geo_move_to_edges(label.document, label.view, {0}, SeenAxis::horizontal, 2));
    EXPECT_EQ(-2, geo_get_overhang(label.scene(), label.document.elements()[0]).right);
}

INSTANTIATE_TEST_SUITE_P(Turned, OverhangTest, testing::Values(0, 90, 180, 270));
