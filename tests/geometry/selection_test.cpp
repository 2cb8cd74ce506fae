#include "geometry/selection.h"

#include <gtest/gtest.h>

#include <string>

#include "geometry/drawing_order.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "sample_label.h"

// Elements named by the letters of a text, side by side
static Elements row_of(const char* names)
{
    Elements elements;
    for (const char* name = names; *name; ++name) {
        ElementRecord& element =
            elements.emplace_back(element_at(ElementKind::barcode, static_cast<int>(20 * elements.size()), 10, 15, 15));
        element.text = *name;
    }
    return elements;
}

static std::string names_of(const Elements& elements)
{
    std::string names;
    for (const ElementRecord& element : elements)
        names += element.text;
    return names;
}

static void pair(Elements& elements, int first, int second)
{
    elements[first].kind = elements[second].kind = ElementKind::db_field;
    elements[first].pair_index = 1, elements[first].partner = second;
    elements[second].pair_index = 2, elements[second].partner = first;
}

TEST(DrawingOrder, SelectionGoesToEitherEnd)
{
    struct {
        Selection selection;
        const char *back, *front;
    } cases[] = {
        {{2}, "cabde", "abdec"}, {{1, 3}, "bdace", "acebd"}, {{4, 0}, "aebcd", "bcdae"}, {{}, "abcde", "abcde"}};
    SampleLabel label;
    Elements& elements = label.document.elements();
    for (const auto& row : cases) {
        elements = row_of("abcde");
        Selection selection = row.selection;
        geo_change_order(label.document, selection, DrawnAt::back);
        EXPECT_EQ(names_of(elements), row.back);
        elements = row_of("abcde"), selection = row.selection;
        geo_change_order(label.document, selection, DrawnAt::front);
        EXPECT_EQ(names_of(elements), row.front);
        for (size_t i = 0; i < selection.size(); ++i)
            EXPECT_EQ(elements[selection[i]].text, row_of("abcde")[row.selection[i]].text);
    }
    elements = row_of("abc");
    elements[0].set_state(state_background, true);
    Selection selection = {2};
    geo_change_order(label.document, selection, DrawnAt::back);
    EXPECT_EQ(names_of(elements), "acb");
}

TEST(DrawingOrder, PairsStayPairs)
{
    SampleLabel label;
    Elements& elements = label.document.elements() = row_of("abcd");
    pair(elements, 1, 3);
    Selection selection = {1};
    geo_change_order(label.document, selection, DrawnAt::front);  // a c d b
    EXPECT_EQ(elements[elements[2].partner].text, "b");
    EXPECT_EQ(elements[elements[3].partner].text, "d");
}

TEST(SelectionByPoint, TakesWhatLiesOnTop)
{
    SampleLabel label;
    label.document.elements() = {element_at(ElementKind::barcode, 10, 10, 40, 40),
                                 element_at(ElementKind::barcode, 20, 20, 40, 40), element_at(ElementKind::shape, 0, 0),
                                 element_at(ElementKind::barcode, 15, 15, 40, 40)};
    Elements& elements = label.document.elements();
    elements[2].set_ends({10, 100}, {90, 100});  // a line of no height
    elements[2].weight = 1;
    elements[3].set_state(state_locked, true);

    Selection selection;
    EXPECT_TRUE(geo_select_at_point(label.scene(), selection, {30, 30}));
    EXPECT_EQ(selection, Selection{1});
    EXPECT_FALSE(geo_select_at_point(label.scene(), selection, {30, 30}));
    geo_toggle_selection_at_point(label.scene(), selection, {12, 12});
    EXPECT_EQ(selection, (Selection{1, 0}));
    geo_toggle_selection_at_point(label.scene(), selection, {30, 30});
    EXPECT_EQ(selection, Selection{0}) << "the upper one leaves it";
    geo_toggle_selection_at_point(label.scene(), selection, {12, 12});
    geo_toggle_selection_at_point(label.scene(), selection, {30, 30});
    geo_toggle_selection_at_point(label.scene(), selection, {50, 102});
    EXPECT_EQ(selection, (Selection{1, 2}));
}

TEST(SelectionByPoint, WhatAnArcTextSurroundsIsTakenAlone)
{
    for (const int orientation : {0, 90, 180, 270}) {
        SampleLabel label(orientation);
        ElementRecord text = element_at(ElementKind::text, 60, 90);
        text.arc_amount = 1, text.arc_radius = 18;  // and 32 units of letters
        label.document.elements() = {element_at(ElementKind::barcode, 100, 80, 20, 20), text};
        for (const auto& [on_label, expected] :
             {std::pair{POINT{110, 90}, Selection{0}}, {{110, 60}, {1}}, {{83, 67}, {1}}, {{67, 47}, {}}}) {
            Selection selection;
            geo_select_at_point(label.scene(), selection, geo_orient_point(label.scene().view, on_label));
            EXPECT_EQ(selection, expected) << orientation << ": " << on_label.x << ',' << on_label.y;
        }
    }
}

TEST(SelectionByPoint, GroupsAndPairsComeAndGoWhole)
{
    SampleLabel label;
    Elements& elements = label.document.elements() = row_of("abcdef");
    geo_group_elements(elements, Selection{0, 3});
    geo_group_elements(elements, Selection{4, 5});
    pair(elements, 1, 2);
    Selection selection;
    geo_select_at_point(label.scene(), selection, {65, 15});
    EXPECT_EQ(selection, (Selection{3, 0}));
    geo_extend_selection_to_groups(elements, selection = {0, 2});
    EXPECT_EQ(selection, (Selection{0, 2, 3, 1}));
    geo_unselect_element(elements, selection, 3);
    EXPECT_EQ(selection, (Selection{2, 1}));

    geo_group_elements(elements, Selection{4, 0, 1});  // both groups become the older one
    EXPECT_EQ(elements[4].group_number, 1);
    EXPECT_EQ(elements[1].group_dx, 20);
    geo_ungroup_elements(elements, Selection{4, 0, 1});
    EXPECT_FALSE(elements[4].has_state(state_grouped));
}
