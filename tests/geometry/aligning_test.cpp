#include "geometry/aligning.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "barcode/series.h"
#include "barcode/series_type.h"
#include "fixed_font.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/label_shape.h"
#include "geometry/matching_size.h"
#include "geometry/next_element.h"
#include "geometry/overhang.h"
#include "geometry/series_following.h"
#include "geometry/stacking.h"
#include "geometry/widest_appearance.h"
#include "picture/shapes.h"
#include "sample_label.h"
#include "support/gdi.h"
#include "support/measure.h"

class AlignedElements : public testing::TestWithParam<int> {
protected:
    // Places are those that are seen
    void add(ElementKind kind, int left, int top, int width = 0, int height = 0)
    {
        ElementRecord element = element_at(kind, left, top, width, height);
        geo_place_rotated(label.scene(), element);
        elements().push_back(element);
    }
    Elements& elements() { return label.document.elements(); }
    RECT box(int element) { return geo_get_exact_box(label.scene(), elements()[element]); }

    FixedFont font;
    SampleLabel label{GetParam()};
};
INSTANTIATE_TEST_SUITE_P(, AlignedElements, testing::Values(0, 90, 180, 270));

TEST_P(AlignedElements, ShareTheSideThatIsSeen)
{
    struct {
        SeenSide side;
        LONG RECT::*edge;
    } sides[] = {{SeenSide::left, &RECT::left},
                 {SeenSide::right, &RECT::right},
                 {SeenSide::top, &RECT::top},
                 {SeenSide::bottom, &RECT::bottom}};
    for (const auto& [side, edge] : sides) {
        elements().clear();
        add(ElementKind::text, 20, 30);
        add(ElementKind::barcode, 90, 70, 40, 50);
        add(ElementKind::barcode, 60, 0, 30, 20);
        const RECT before[] = {box(0), box(1), box(2)};
        const auto [least, most] = std::minmax({before[0].*edge, before[1].*edge, before[2].*edge});
        geo_align_selection(label.document, label.view, {0, 1, 2}, side);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(box(i).*edge, side == SeenSide::left || side == SeenSide::top ? least : most) << i;
        EXPECT_EQ(width_of(box(1)), width_of(before[1]));
    }
}

TEST_P(AlignedElements, TextsAndFieldsStandOnOneLine)
{
    add(ElementKind::text, 20, 30);
    add(ElementKind::db_field, 90, 40);
    geo_align_selection(label.document, label.view, {0, 1}, SeenSide::bottom);
    EXPECT_EQ(box(0).top, box(1).top);
}

TEST_P(AlignedElements, GroupsMoveAsOneAndFixedOnesStay)
{
    add(ElementKind::barcode, 10, 10, 20, 20);
    add(ElementKind::barcode, 50, 40, 20, 20);
    add(ElementKind::barcode, 80, 90, 20, 20);
    add(ElementKind::barcode, 60, 60, 20, 20);
    geo_group_elements(elements(), std::vector{1, 2});
    elements()[3].set_state(state_locked, true);
    geo_align_selection(label.document, label.view, {0, 1, 2, 3}, SeenSide::left);
    EXPECT_EQ(box(1).left, 10);
    EXPECT_EQ(box(2).left, 40);  // as far from its partner as before
    EXPECT_EQ(box(3).left, 60);
}

// Each label shows another text of a list: the longest ends at the side, not the one on the first label.
TEST_P(AlignedElements, CountTheWidestTextOfASeries)
{
    add(ElementKind::month_series, 10, 10);
    elements()[0].text = "Mai", elements()[0].series_count = 12;
    add(ElementKind::barcode, 200, 90, 80, 20);
    geo_align_selection(label.document, label.view, {0, 1}, SeenSide::right);
    const ElementRecord widest = geo_get_widest_appearance(label.document, elements()[0]);
    EXPECT_NEAR(geo_get_exact_box(label.scene(), widest).right, box(1).right, 1);
    EXPECT_LT(box(0).right, box(1).right - 20);
}

TEST_P(AlignedElements, StayOnTheLabelWhenTheyAreNudged)
{
    add(ElementKind::barcode, 0, 20, 20, 20);
    add(ElementKind::barcode, 40, 20, 20, 20);
    EXPECT_FALSE(geo_shift_selection(label.document, label.view, {0, 1}, {-1, 0}));
    EXPECT_EQ(box(1).left, 40);  // none moves when one cannot
    EXPECT_TRUE(geo_shift_selection(label.document, label.view, {0, 1}, {0, -1}));
    EXPECT_EQ(box(0).top, 19);
    EXPECT_TRUE(geo_shift_selection(label.document, label.view, {1}, {-1, 0}));
    EXPECT_EQ(box(1).left, 39);
}

TEST_P(AlignedElements, GoToTheMiddleTogether)
{
    add(ElementKind::barcode, 10, 10, 20, 20);
    add(ElementKind::barcode, 40, 30, 30, 20);
    ASSERT_TRUE(geo_centre_selection_block(label.document, label.view, {0, 1}, SeenAxis::horizontal));
    EXPECT_EQ(box(0).left, (label.view.shown_width_px() - 60) / 2);
    EXPECT_EQ(box(1).left - box(0).left, 30);
    EXPECT_EQ(box(0).top, 10);
}

TEST_P(AlignedElements, GoToTheMiddleTogetherWhereLinesWouldLieOnEachOther)
{
    add(ElementKind::text, 10, 10);
    add(ElementKind::text, 20, 40);
    add(ElementKind::picture, 200, 90, 100, 100);
    const LONG height = label.view.shown_height_px(), apart = box(1).top - box(0).top;
    geo_centre_selection(label.document, label.view, {0, 1}, SeenAxis::vertical);
    EXPECT_EQ(box(1).top - box(0).top, apart);
    EXPECT_NEAR(box(0).top + box(1).bottom, height, 2);
    geo_centre_selection(label.document, label.view, {0, 2}, SeenAxis::vertical);
    for (const int beside : {0, 2})
        EXPECT_NEAR(box(beside).top + box(beside).bottom, height, 2);
}

TEST_P(AlignedElements, KeepTheirOrderBesideAPicture)
{
    add(ElementKind::picture, 10, 10, 60, 40);
    add(ElementKind::text, 10, 60);
    const LONG height = label.view.shown_height_px(), apart = box(1).top - box(0).top;
    geo_centre_selection(label.document, label.view, {0, 1}, SeenAxis::vertical);
    EXPECT_EQ(box(1).top - box(0).top, apart);
    EXPECT_NEAR(box(0).top + box(1).bottom, height, 2);
}

TEST_P(AlignedElements, BesideEachOtherGoToTheMiddleTogetherAndTheirTitleByItself)
{
    add(ElementKind::barcode, 10, 10, 30, 20);
    add(ElementKind::barcode, 20, 60, 40, 20);
    add(ElementKind::barcode, 80, 60, 60, 20);
    geo_centre_selection(label.document, label.view, {0, 1, 2}, SeenAxis::horizontal);
    const LONG width = label.view.shown_width_px();
    EXPECT_NEAR(box(0).left + box(0).right, width, 2);
    EXPECT_NEAR(box(1).left + box(2).right, width, 2);
    EXPECT_EQ(box(2).left - box(1).left, 60);
}

TEST_P(AlignedElements, InOneLineKeepTheirOrderInTheMiddle)
{
    add(ElementKind::barcode, 10, 10, 40, 20);  // the last one has room between the others when these are centred
    add(ElementKind::barcode, 80, 10, 40, 20);
    add(ElementKind::barcode, 121, 10, 10, 20);
    geo_centre_selection(label.document, label.view, {0, 1, 2}, SeenAxis::horizontal);
    EXPECT_EQ(box(1).left - box(0).left, 70);
    EXPECT_EQ(box(2).left - box(1).left, 41);
    EXPECT_NEAR(box(0).left + box(2).right, label.view.shown_width_px(), 2);
}

TEST_P(AlignedElements, ACentredFieldGoesToTheMiddleWithItsLine)
{
    add(ElementKind::text, 10, 40);
    add(ElementKind::db_field, 150, 40);
    Elements& elements = label.document.elements();
    elements[0].text = "RAL", elements[1].text = "|FARBE";
    geo_centre_selection(label.document, label.view, {1}, SeenAxis::horizontal);
    ASSERT_EQ(elements[1].alignment(), field_centred);
    const LONG apart = box(1).left - box(0).left;
    ASSERT_TRUE(geo_centre_selection_block(label.document, label.view, {0, 1}, SeenAxis::horizontal));
    EXPECT_NEAR(box(1).left - box(0).left, apart, 1);
    EXPECT_NEAR(box(0).left + box(1).right, label.view.shown_width_px(), 2);
}

TEST_P(AlignedElements, StandInTheMiddleOfEachLabelOfASeries)
{
    for (const int type : {series_text, series_code39}) {
        label.document.labels = std::vector<LabelPosition>(2);
        ElementRecord number = element_at(ElementKind::running_number, 10, 10, 40, 20);
        number.sub_kind = static_cast<int16_t>(type);
        number.source = number.text = "7", number.series_step = 1000, number.series_count = 2;
        geo_place_rotated(label.scene(), number);
        elements().push_back(number);
        ser_spread_series(label.document, 0);
        add(ElementKind::barcode, 200, 90, 80, 20);

        const auto box_of_1007_after = [&](auto change) {
            const Document before = label.document;
            change();
            ser_follow_change(before, label.document);
            return geo_get_exact_box(label.scene(), label.document.labels[1].elements.at(0));
        };
        const RECT centred =
            box_of_1007_after([&] { geo_centre_selection(label.document, label.view, {0}, SeenAxis::horizontal); });
        EXPECT_GT(width_of(centred), width_of(box(0)) + 20) << type;
        EXPECT_NEAR(centred.left + centred.right, label.view.shown_width_px(), 4) << type;

        const RECT at_side = box_of_1007_after([&] {
            geo_align_selection(label.document, label.view, {0, 1}, SeenSide::right);
        });
        EXPECT_NEAR(at_side.right, box(1).right, 2) << type;
    }
}

TEST_P(AlignedElements, StandWhereTheyWerePutWithTheTextsOfRecords)
{
    add(ElementKind::db_field, 20, 10);
    add(ElementKind::db_field, 20, 50);
    add(ElementKind::db_field, 116, 50);
    add(ElementKind::barcode, 100, 90, 80, 20);
    for (const int field : {0, 1, 2})
        elements()[field].text = "|abcd";
    elements()[1].pair_index = 1, elements()[1].partner = 2;
    elements()[2].pair_index = 2, elements()[2].partner = 1;
    const auto filled = [&](int field) {
        Document shown = label.document;
        for (const int other : {0, 1, 2})
            shown.elements()[other].show_value("ab");
        geo_settle_elements(shown, shown.elements());
        return geo_get_exact_box({shown, label.view},
                                 geo_get_printed_appearance(shown, shown.elements(), shown.elements()[field]));
    };
    geo_align_selection(label.document, label.view, {0, 1, 2, 3}, SeenSide::right);
    EXPECT_NEAR(filled(0).right, box(3).right, 1);
    EXPECT_NEAR(filled(2).right, box(3).right, 1);
    geo_centre_selection(label.document, label.view, {0, 1}, SeenAxis::horizontal);
    EXPECT_NEAR(filled(0).left + filled(0).right, label.view.shown_width_px(), 2);
    EXPECT_NEAR(filled(1).left + filled(2).right, label.view.shown_width_px(), 2);

    const LONG left = box(0).left;
    EXPECT_TRUE(geo_shift_selection(label.document, label.view, {0}, {0, 3}));
    EXPECT_NEAR(filled(0).left + filled(0).right, label.view.shown_width_px(), 2);
    EXPECT_TRUE(geo_shift_selection(label.document, label.view, {0}, {-5, 0}));
    EXPECT_NEAR(filled(0).left, left - 5, 1);
}

// Its circle is larger than the label.
TEST_P(AlignedElements, StayInSightBesideAFlatBow)
{
    ElementRecord bow = element_at(ElementKind::text, 0, 0);
    bow.text = "Sommerfest", bow.arc_amount = 1, bow.arc_radius = 400, bow.angle = 85;
    geo_place_rotated(label.scene(), bow);
    ASSERT_TRUE(geo_bring_onto_label(label.scene(), bow));
    elements().push_back(bow);
    add(ElementKind::barcode, 60, 50, 20, 20);
    for (const SeenSide side : {SeenSide::left, SeenSide::right, SeenSide::top, SeenSide::bottom}) {
        geo_align_selection(label.document, label.view, {0, 1}, side);
        for (const ElementRecord& element : elements())
            EXPECT_TRUE(geo_lies_on_label(label.scene(), element)) << static_cast<int>(side);
    }
    for (const SeenAxis axis : {SeenAxis::horizontal, SeenAxis::vertical})
        geo_centre_selection(label.document, label.view, {0}, axis);
    const RECT letters = geo_get_bounds(geo_get_arc_outline(label.scene(), elements()[0]));
    EXPECT_NEAR(letters.left + letters.right, label.view.shown_width_px(), 2);
    EXPECT_NEAR(letters.top + letters.bottom, label.view.shown_height_px(), 2);
}

TEST_P(AlignedElements, DoNotFollowTheCircleOfABowBeyondTheLabel)
{
    struct {
        SeenSide side;
        int letters_at;  // clockwise on the circle from its top, away from that side
        POINT way;
    } sides[] = {{SeenSide::left, 90, {-999, 0}},
                 {SeenSide::right, 270, {999, 0}},
                 {SeenSide::top, 180, {0, -999}},
                 {SeenSide::bottom, 0, {0, 999}}};
    for (const auto& [side, letters_at, way] : sides) {
        ElementRecord bow = element_at(ElementKind::text, 40, 100);
        bow.arc_amount = 1, bow.arc_radius = 55;
        bow.angle = (letters_at + 50) % 360;
        geo_place_rotated(label.scene(), bow);
        elements() = {bow};
        add(ElementKind::barcode, 140, 90, 20, 20);
        const POINT possible = geo_limit_way(geo_get_overhang(label.scene(), Selection{0}), way);
        const POINT on_label = geo_label_direction(label.view, possible);
        geo_move_element(elements()[0], on_label.x, on_label.y);
        const RECT circle = geo_get_box_on_circle(label.scene(), elements()[0]);
        ASSERT_TRUE(circle.left < -9 || circle.top < -9 || circle.right > label.view.shown_width_px() + 9 ||
                    circle.bottom > label.view.shown_height_px() + 9);

        Document moved = label.document;
        const bool across = way.x != 0;
        ASSERT_TRUE(geo_move_to_edges(moved, label.view, {0}, across ? SeenAxis::horizontal : SeenAxis::vertical, 10));
        const Overhang out = geo_get_overhang({moved, label.view}, Selection{0});
        EXPECT_NEAR(across ? std::max(out.left, out.right) : std::max(out.top, out.bottom), -10, 1);

        moved = label.document;
        geo_group_elements(moved.elements(), Selection{0, 1});
        geo_centre_selection(moved, label.view, {0, 1}, across ? SeenAxis::horizontal : SeenAxis::vertical);
        for (const ElementRecord& element : moved.elements())
            EXPECT_TRUE(geo_lies_on_label({moved, label.view}, element)) << static_cast<int>(side);

        geo_align_selection(label.document, label.view, {0, 1}, side);
        for (const ElementRecord& element : elements())
            EXPECT_TRUE(geo_lies_on_label(label.scene(), element)) << static_cast<int>(side);
    }
}

TEST_P(AlignedElements, AreReadInLines)
{
    add(ElementKind::text, 90, 10);
    add(ElementKind::text, 10, 10);
    add(ElementKind::barcode, 50, 10, 20, 20);
    add(ElementKind::text, 10, 60);
    const Scene scene = label.scene();
    EXPECT_EQ(geo_next_text_in_line(scene, 1), 0);
    EXPECT_EQ(geo_next_element_below(scene, 1), 2);
    EXPECT_EQ(geo_next_text_in_line(scene, 0), 3);
    EXPECT_EQ(geo_next_text_in_line(scene, 3), 1);  // from the top again
    elements().resize(1);
    EXPECT_EQ(geo_next_text_in_line(scene, 0), 0);
}

TEST_P(AlignedElements, TakeTheSizeOfLabelAndOthers)
{
    add(ElementKind::picture, 30, 40, 125, 250);  // dots
    add(ElementKind::picture, 100, 20, 100, 100);
    const RECT model = box(1), before = box(0);
    ASSERT_TRUE(geo_match_size(label.scene(), elements()[0], elements()[1], SameSize::width));
    EXPECT_NEAR(width_of(box(0)), width_of(model), 1);
    EXPECT_NEAR(height_of(box(0)), height_of(before), 1);
    EXPECT_NEAR(box(0).left, before.left, 1);

    ASSERT_TRUE(geo_maximize_element(label.scene(), elements()[0]));
    EXPECT_NEAR(width_of(box(0)), label.view.shown_width_px(), 1);
    EXPECT_NEAR(height_of(box(0)), label.view.shown_height_px(), 1);
    EXPECT_NEAR(box(0).left, 0, 1);
    EXPECT_FALSE(geo_match_size(label.scene(), elements()[1], elements()[0], SameSize::both));  // it would stick out
}

TEST_P(AlignedElements, ShapesAndTextsFillLabelOrWorkArea)
{
    ElementRecord frame = element_at(ElementKind::shape, 0, 0);
    ShapeCode{form_rectangle, fill_none}.put_into(frame);
    frame.weight = 8;
    frame.set_ends({50, 50}, {90, 80});
    shape_update_line_bounds(frame);
    elements() = {frame};
    add(ElementKind::text, 30, 40);

    const int right = label.view.label_width_px, bottom = label.view.label_height_px;
    for (const bool in_work_area : {false, true}) {
        if (in_work_area)
            label.document.set_work_area({1, 40, 20, 120, 100});
        const RECT on_label = in_work_area ? RECT{40, 20, 160, 120} : RECT{0, 0, right, bottom};
        const RECT room = geo_orient_rect(label.view, on_label);
        ASSERT_TRUE(geo_maximize_element(label.scene(), elements()[0]));
        const ElementRecord& shape = elements()[0];  // its box lies round the pen
        EXPECT_NEAR(shape.left, on_label.left, 1);
        EXPECT_NEAR(shape.top, on_label.top, 1);
        EXPECT_NEAR(shape.right, on_label.right, 4);
        EXPECT_NEAR(shape.bottom, on_label.bottom, 4);

        ASSERT_TRUE(geo_maximize_element(label.scene(), elements()[1]));
        EXPECT_NEAR(box(1).left, room.left, 4);
        EXPECT_NEAR(box(1).top, room.top, 4);
        EXPECT_LE(box(1).right, room.right + 1);
        EXPECT_LE(box(1).bottom, room.bottom + 1);
        EXPECT_TRUE(box(1).right > room.right - 12 || box(1).bottom > room.bottom - 12);
    }
    ShapeCode{form_circle, fill_none}.put_into(elements()[0]);
    ASSERT_TRUE(geo_maximize_element(label.scene(), elements()[0]));
    EXPECT_EQ(width_of(box(0)), height_of(box(0)));  // what is seen is what can be taken
}

// They became 1 pt small.
TEST_P(AlignedElements, TextsFillTheLabelWhereGroundsRunOverItsEdge)
{
    label.document.format.surface_margin_x = label.document.format.surface_margin_y = 10 / units_per_mm;
    geo_apply_label_size(label.document, label.view);
    const RECT room = geo_get_room_for_new(label.document, label.view);
    ASSERT_GT(room.left, 0);
    for (const auto fill : {+[](const Scene&scene, ElementRecord&text) { return geo_maximize_element(scene, text); },
                            +[](const Scene&scene, ElementRecord&text) {
                                return geo_stretch_to_edge(scene, text, SeenSide::left) &&
                                       geo_stretch_to_edge(scene, text, SeenSide::right);
                            }}) {
        elements().clear();
        add(ElementKind::text, 30, 40);
        ASSERT_TRUE(fill(label.scene(), elements()[0]));
        EXPECT_NEAR(box(0).left, room.left, 4);
        EXPECT_LE(box(0).right, room.right + 1);
        EXPECT_TRUE(box(0).right > room.right - 12 || box(0).bottom > room.bottom - 12);
    }
}

TEST_P(AlignedElements, LevelLinesTakeALengthAndStayLevel)
{
    add(ElementKind::picture, 100, 20, 250, 125);  // 80 x 40
    const auto line_as_long = [&](POINT from, POINT to) {
        ElementRecord line = element_at(ElementKind::shape, 0, 0);
        const POINT a = geo_label_point(label.view, from), b = geo_label_point(label.view, to);
        line.set_ends({a.x, a.y}, {b.x, b.y});
        shape_update_line_bounds(line);
        EXPECT_TRUE(geo_match_size(label.scene(), line, elements()[0], SameSize::both));
        const RECT seen = geo_get_element_view_box(label.scene(), line);
        return SIZE{width_of(seen), height_of(seen)};
    };
    const SIZE level = line_as_long({20, 50}, {50, 50}), upright = line_as_long({20, 50}, {20, 70}),
               slanting = line_as_long({20, 70}, {50, 50});
    EXPECT_NEAR(level.cx, 80, 1);
    EXPECT_EQ(level.cy, 0);
    EXPECT_EQ(upright.cx, 0);
    EXPECT_NEAR(upright.cy, 40, 1);
    EXPECT_NEAR(slanting.cx, 80, 1);
    EXPECT_NEAR(slanting.cy, 40, 1);
}
