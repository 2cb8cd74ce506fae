#include <gtest/gtest.h>

#include "fixed_font.h"
#include "geometry/aligning.h"
#include "geometry/bending.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/field_place.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/rotation_outline.h"
#include "geometry/selection_box.h"
#include "render/selection_marks.h"
#include "sample_label.h"
#include "text_dialogs/circle_dialog.h"

struct PlacingTest : testing::Test {
    static SampleLabel round_label()
    {
        SampleLabel label;
        label.document.format.label_height = label.document.format.label_width;
        label.document.format.shape_code = shape_round;
        geo_apply_label_size(label.document, label.view);
        return label;
    }

    FixedFont font;
};

TEST_F(PlacingTest, KeepCentredElementsFollowTheirText)
{
    for (const int orientation : {0, 90}) {
        SampleLabel label(orientation);
        ElementRecord text = element_at(ElementKind::text, 5, 10);
        text.state_flags = state_centred;
        label.document.elements() = {text};
        Elements& elements = label.document.elements();
        for (const char* shown : {"ab", "abcdef", "abcdef"}) {
            elements[0].text = shown;
            geo_settle_elements(label.document, elements);
            const RECT box = geo_get_element_box(label.scene(), elements[0]);
            EXPECT_EQ(box.left + box.right, 300) << shown;
            EXPECT_EQ(elements[0].top, 10);
        }
        elements[0].set_state(state_centred_vertically, true);
        geo_settle_elements(label.document, elements);
        const RECT box = geo_get_element_box(label.scene(), elements[0]);
        EXPECT_EQ(box.top + box.bottom, 200);
    }
}

TEST_F(PlacingTest, ElementsAreKeptCentredFromLeftToRightAsSeen)
{
    for (const int orientation : {0, 90, 180, 270}) {
        const SampleLabel label(orientation);
        ElementRecord text = element_at(ElementKind::text, 5, 10);
        geo_place_rotated(label.scene(), text);
        const RECT before = geo_get_exact_box(label.scene(), text);
        geo_keep_centred(label.scene(), text, true);
        const RECT box = geo_get_exact_box(label.scene(), text);
        EXPECT_NEAR(box.left + box.right, label.view.shown_width_px(), 4) << orientation;
        EXPECT_EQ(box.top, before.top) << orientation;
        geo_keep_centred(label.scene(), text, false);
        EXPECT_FALSE(text.has_state(state_centred | state_centred_vertically));
    }
}

TEST_F(PlacingTest, TextsOfACircleStayRoundTheMiddleWithLettersBeyondTheLabel)
{
    SampleLabel label;
    ElementRecord text = element_at(ElementKind::text, 0, 0);
    text.ref_a = outer_circle_text;
    text.arc_amount = 3.78f;
    text.state_flags = state_centred;
    for (const int radius : {50, 90, 140}) {
        text.arc_radius = text.arc_extra = radius;
        label.document.elements() = {text};
        geo_settle_elements(label.document, label.document.elements());
        const RECT box = geo_get_box_on_circle(label.scene(), label.document.elements()[0]);
        EXPECT_EQ(box.left + box.right, 300) << radius;
        EXPECT_EQ(box.top + box.bottom, 200) << radius;
    }
}

// Its letters lie on one side of the circle only, and it returns to the middle whenever the label is drawn.
TEST_F(PlacingTest, WhatTheTextOfACircleSurroundsIsCentredWithTheCircle)
{
    SampleLabel label;
    ElementRecord text = element_at(ElementKind::text, 0, 0);
    text.text = "Sommer", text.ref_a = outer_circle_text, text.state_flags = state_centred;
    text.arc_amount = 3.78f, text.arc_radius = text.arc_extra = 60;
    Elements& elements = label.document.elements();
    elements = {text, element_at(ElementKind::barcode, 130, 90, 40, 20)};
    geo_settle_elements(label.document, elements);
    const LabelPoint middle = {elements[0].left, elements[0].top};
    const auto expect_unmoved = [&] {
        EXPECT_EQ((LabelPoint{elements[0].left, elements[0].top}), middle);
        EXPECT_EQ((LabelPoint{elements[1].left, elements[1].top}), (LabelPoint{130, 90}));
    };
    for (const SeenAxis axis : {SeenAxis::horizontal, SeenAxis::vertical})
        EXPECT_TRUE(geo_centre_selection_block(label.document, label.view, {0, 1}, axis));
    expect_unmoved();
    geo_group_elements(elements, std::vector{0, 1});
    for (const SeenAxis axis : {SeenAxis::horizontal, SeenAxis::vertical})
        geo_centre_selection(label.document, label.view, {0, 1}, axis);
    expect_unmoved();
}

TEST_F(PlacingTest, BowsOnARoundLabelRunRoundItsMiddle)
{
    SampleLabel label = round_label();
    ElementRecord bow = element_at(ElementKind::text, 10, 20);
    bow.text = "Sommer", bow.arc_amount = 1, bow.arc_radius = bow.arc_extra = 40;
    bow.set_half_circle(1);
    text_set_arc_middle(bow, 90);
    label.document.elements() = {bow};
    for (const SeenAxis axis : {SeenAxis::horizontal, SeenAxis::vertical})
        geo_centre_selection(label.document, label.view, {0}, axis);
    const POINT centre = geo_get_arc_centre(label.scene(), label.document.elements()[0]);
    EXPECT_NEAR(centre.x, label.view.label_width_px / 2, 1);
    EXPECT_NEAR(centre.y, label.view.label_height_px / 2, 1);
}

TEST_F(PlacingTest, CentringMovesGroupsButNotWhatIsFixed)
{
    SampleLabel label;
    ElementRecord lead = element_at(ElementKind::barcode, 10, 10, 50, 20), follower = lead;
    lead.state_flags = follower.state_flags = state_grouped;
    lead.group_number = follower.group_number = 1;
    follower.group_dx = 60, follower.left = 70;
    const ElementRecord number = element_at(ElementKind::running_number, 0, 50, 100, 20);
    ElementRecord locked = element_at(ElementKind::text, 0, 0);
    locked.state_flags = state_locked;
    label.document.labels[0].elements = {lead, follower, number, locked};
    const Elements& elements = label.document.elements();

    EXPECT_TRUE(geo_centre_horizontally(label.document, 0));
    EXPECT_TRUE(geo_centre_horizontally(label.document, 1));
    EXPECT_EQ(elements[0].left, 95) << "the group lies in the middle as a whole";
    EXPECT_EQ(elements[1].left, 155);
    EXPECT_TRUE(geo_centre_horizontally(label.document, 2));
    EXPECT_EQ(elements[2].left, 100);
    EXPECT_FALSE(geo_centre_vertically(label.document, 3));
    EXPECT_FALSE(geo_centre_horizontally(label.document, 3));

    label.document.set_work_area({0, 200, 0, 100, 100});
    EXPECT_TRUE(geo_centre_horizontally(label.document, 2));
    EXPECT_EQ(elements[2].left, 200);
}

TEST_F(PlacingTest, GroupsKeepTheirShapeWhenTheyAreCentred)
{
    SampleLabel label;  // 300 x 200 units
    Elements& elements = label.document.elements();
    elements = {element_at(ElementKind::barcode, 40, 10, 50, 20), element_at(ElementKind::barcode, 10, 40, 60, 20),
                element_at(ElementKind::barcode, 10, 70, 30, 20)};
    geo_group_elements(elements, std::vector{0, 1, 2});
    geo_centre_selection(label.document, label.view, {0, 1, 2}, SeenAxis::vertical);
    EXPECT_EQ(elements[0].top, 60);
    geo_centre_selection(label.document, label.view, {0, 1, 2}, SeenAxis::horizontal);
    EXPECT_EQ(elements[2].left, 110);
    EXPECT_EQ(elements[0].left - elements[2].left, 30);
    EXPECT_EQ(elements[1].left, elements[2].left);
    EXPECT_EQ(elements[1].top - elements[0].top, 30);

    elements.push_back(element_at(ElementKind::barcode, 200, elements[0].top, 50, 20));  // would lie on the first
    const int beside = elements[0].left - elements[2].left;
    geo_centre_selection(label.document, label.view, {0, 1, 2, 3}, SeenAxis::horizontal);
    EXPECT_EQ(elements[0].left - elements[2].left, beside);
    EXPECT_GT(elements[3].left, elements[0].left + 50);
}

TEST_F(PlacingTest, WhatIsCentredTogetherDoesNotComeToLieOnAGroup)
{
    SampleLabel label;  // 300 x 200 units
    Elements& elements = label.document.elements();
    elements = {element_at(ElementKind::barcode, 10, 10, 50, 20), element_at(ElementKind::barcode, 160, 60, 50, 20),
                element_at(ElementKind::barcode, 0, 60, 40, 20), element_at(ElementKind::barcode, 50, 60, 100, 20)};
    geo_group_elements(elements, std::vector{0, 1});
    geo_centre_selection(label.document, label.view, {0, 1, 2, 3}, SeenAxis::horizontal);
    EXPECT_EQ(elements[3].left - elements[2].left, 50);
    EXPECT_EQ(elements[1].left - elements[3].left, 110);
}

// The letters of a series on a bow are still those of its numbers.
TEST_F(PlacingTest, BentSeriesStayWhatTheyAre)
{
    SampleLabel label = round_label();
    ElementRecord number = element_at(ElementKind::running_number, 10, 150);
    number.set_series_type(sub_kind_number_as_text), number.text = "Nr. 0012", number.set_number("0012");
    number.arc_amount = 1, number.arc_radius = number.arc_extra = 100;
    const POINT centre = geo_get_arc_centre(label.scene(), number);
    ASSERT_TRUE(geo_bend_arc_text(label.scene(), number, centre, {centre.x, centre.y - 90}));
    EXPECT_LT(number.arc_radius, 100);
    EXPECT_TRUE(number.is_arc_text());

    number.state_flags = state_centred;
    geo_recentre_element(label.document, number);
    EXPECT_NEAR(geo_get_arc_centre(label.scene(), number).x, label.view.label_width_px / 2, 1);
}

TEST(FieldPlace, PairsAndRightEnds)
{
    text_measure_by([](const LOGFONTA&) {
        FontMetrics font;  // "a" is 40 units wide, "b" 30, the gap 6
        font.widths['a'] = 125, font.widths['b'] = 94, font.widths[' '] = 19;
        return font;
    });
    SampleLabel label;
    ElementRecord first = element_at(ElementKind::db_field, 20, 50), second = element_at(ElementKind::db_field, 0, 50);
    first.text = "a", first.pair_index = 1, first.partner = 1;
    second.text = "b", second.pair_index = 2, second.partner = 0;
    const auto place = [&](const ElementRecord& field) {
        const LabelPoint point = geo_get_field_place(label.document, {first, second}, field);
        return std::to_string(point.x) + "," + std::to_string(point.y);
    };
    EXPECT_EQ(place(second), "66,50");
    first.ref_a = second.ref_a = 3;
    EXPECT_EQ(place(first), "112,50");  // the middle of the label less half of 40 + 6 + 30
    EXPECT_EQ(place(second), "158,50");
    first.angle = second.angle = 90;
    EXPECT_EQ(place(first), "20,138");
    EXPECT_EQ(place(second), "20,92");

    ElementRecord right = element_at(ElementKind::db_field, 20, 50);
    right.ref_a = 2, right.text = "b", right.prefix = "aa";  // the design's text stands in the prefix
    EXPECT_EQ(place(right), "70,50");
    right.ref_a = 0, right.help_line_align = on_help_line | at_line_end;
    EXPECT_EQ(place(right), "70,50");
    right.help_line_align = on_help_line | at_line_middle;
    EXPECT_EQ(place(right), "45,50");
    label.document.format.code = "bP", label.document.guide_variant = 4;
    EXPECT_EQ(place(right), "20,50") << "beside a line across the spine";
    text_measure_by(nullptr);
}

TEST_F(PlacingTest, SeriesKeptCentredCentreEachOfTheirTexts)
{
    SampleLabel label;
    ElementRecord design = element_at(ElementKind::month_series, 20, 10);
    design.text = "|<Januar";
    const auto box_of = [&](const char* text) {
        ElementRecord shown = design;
        shown.text = text;
        const LabelPoint place = geo_get_series_place(label.document, design, shown);
        shown.left = place.x, shown.top = place.y;
        return geo_get_element_box(label.scene(), shown);
    };
    EXPECT_EQ(box_of("Mai").left, 20);
    design.style_flags = style_mirrored;
    EXPECT_NEAR(box_of("Mai").right, box_of("September").right, 1) << "where mirrored texts begin";
    design.style_flags = 0;
    design.help_line_align = on_help_line | at_line_end;
    EXPECT_NEAR(box_of("Mai").right, box_of("September").right, 1);
    design.set_state(state_centred, true);
    EXPECT_NEAR(box_of("Mai").left + box_of("Mai").right, 300, 3);
    EXPECT_NEAR(box_of("September").left + box_of("September").right, 300, 3);
    design.set_state(state_centred_vertically, true);  // across the line: it begins where it did
    EXPECT_EQ(box_of("Mai").left, 20);
}

TEST_F(PlacingTest, SelectionBoxGrowsByAPixelAndTakesPartnersIn)
{
    SampleLabel label;
    label.document.elements() = {element_at(ElementKind::barcode, 10, 10, 50, 20),
                                 element_at(ElementKind::barcode, 9, 20, 50, 20)};
    const Scene scene = label.scene();
    const auto left = [&](Selection selection) { return geo_update_selection_box(scene, selection).left; };
    EXPECT_EQ(left({0}), 9);
    EXPECT_EQ(left({1, 0}), 8);
    EXPECT_EQ(left({0, 1}), 9);

    Elements& elements = label.document.elements();
    elements[0].kind = ElementKind::db_field, elements[0].pair_index = 1, elements[0].partner = 1;
    Selection selection = {0};
    geo_update_selection_box(scene, selection);
    EXPECT_EQ(selection, (Selection{0, 1}));
    elements[0].partner = 7;  // of a damaged file
    selection = {0};
    geo_update_selection_box(scene, selection);
    EXPECT_EQ(selection, Selection{0});
}

TEST_F(PlacingTest, HandlesByKind)
{
    const struct {
        ElementKind kind;
        int angle, state;
        size_t handles;
        Handle::Role last;
    } cases[] = {
        {ElementKind::text, 0, 0, 1, Handle::font_size},
        {ElementKind::text, 90, 0, 1, Handle::turned_font_size},
        {ElementKind::text, 0, state_locked, 0, {}},
        {ElementKind::picture, 45, 0, 8, Handle::box_side},
        {ElementKind::cut_picture, 90, 0, 0, {}},
        {ElementKind::barcode, 0, 0, 2, Handle::box_side},
        {ElementKind::barcode, 90, 0, 1, Handle::box_side},
        {ElementKind::text_box, 90, 0, 2, Handle::text_box_corner},
        {ElementKind::edit_box, 0, 0, 1, Handle::box_side},
        {ElementKind::shape, 0, 0, 3, Handle::middle},
        {ElementKind::pdf417, 0, 0, 0, {}},
        {ElementKind::text, 0, state_grouped, 1, Handle::group_corner},
    };
    for (const auto& c : cases) {
        SampleLabel label;
        ElementRecord element = element_at(c.kind, 40, 50, 60, 30);
        element.set_ends({40, 50}, {100, 50});
        element.angle = c.angle, element.state_flags = static_cast<uint16_t>(c.state);
        label.document.elements() = {element};
        const std::vector<Handle> handles = geo_get_handles(label.scene(), std::vector{0});
        ASSERT_EQ(handles.size(), c.handles) << int(c.kind) << " " << c.angle;
        if (!handles.empty()) {
            EXPECT_EQ(handles.back().role, c.last) << int(c.kind) << " " << c.angle;
        }
    }
}

TEST_F(PlacingTest, TurningKeepsThePivot)
{
    SampleLabel label(90);
    const ElementRecord text = element_at(ElementKind::text, 100, 100);
    const auto present = geo_get_text_outline(label.scene(), text);
    const auto about_start = geo_get_rotation_outline(label.scene(), text, 30, Pivot::start);
    EXPECT_EQ(about_start[0].x, present[0].x);
    EXPECT_EQ(about_start[0].y, present[0].y);
    const auto about_end = geo_get_rotation_outline(label.scene(), text, 200, Pivot::far_corner);
    EXPECT_EQ(about_end[3].x, present[3].x);
    EXPECT_EQ(about_end[3].y, present[3].y);
}
