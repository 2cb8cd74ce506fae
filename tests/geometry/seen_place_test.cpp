// Measures that the user types, and stacks: the same on the work area whatever way it is turned.
#include "geometry/seen_place.h"

#include <gtest/gtest.h>

#include "fixed_font.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/overhang.h"
#include "geometry/stacking.h"
#include "picture/shapes.h"
#include "sample_label.h"

static ElementRecord shape_of(int form, LabelPoint from, LabelPoint to)
{
    ElementRecord shape;
    shape.kind = ElementKind::shape;
    ShapeCode{form, fill_none}.put_into(shape);
    shape.set_ends(from, to);
    shape_update_line_bounds(shape);
    return shape;
}

TEST(SeenPlace, TypedMeasuresAreThoseThatAreSeen)
{
    const FixedFont font;
    for (const int orientation : {0, 90, 180, 270}) {
        SampleLabel label(orientation);
        label.document.database.fields = {{"BILD"}, {"EAN13"}};
        ElementRecord barcode_field = element_at(ElementKind::db_field, 50, 45, 60, 40);
        barcode_field.db_table = 1;
        ElementRecord elements[] = {element_at(ElementKind::picture, 50, 45, 188, 125),
                                    element_at(ElementKind::db_field, 50, 45, 188, 125),
                                    barcode_field,
                                    element_at(ElementKind::barcode, 50, 45, 60, 40),
                                    element_at(ElementKind::text_box, 50, 45, 60, 40),
                                    element_at(ElementKind::cut_picture, 50, 45, 60, 40),
                                    element_at(ElementKind::edit_box, 50, 45, 60, 40),
                                    element_at(ElementKind::text, 50, 45),
                                    shape_of(form_rectangle, {50, 45}, {110, 85}),
                                    shape_of(form_circle, {50, 45}, {90, 85}),
                                    shape_of(form_line, {90, 45}, {50, 75})};
        for (ElementRecord& element : elements) {
            SCOPED_TRACE("kind " + std::to_string(int(element.kind)) + " at " + std::to_string(orientation));
            const Scene scene = label.scene();
            const ElementRecord before = element;
            geo_set_seen_size(scene, element, geo_get_seen_size(scene, element));
            geo_set_seen_place(scene, element, geo_get_seen_place(scene, element));
            EXPECT_EQ(before, element) << "nothing was typed";

            geo_set_seen_size(scene, element, {80, 30});
            geo_set_seen_place(scene, element, {20, 35});
            const SeenSize size = geo_get_seen_size(scene, element);
            const bool is_text = element.kind == ElementKind::text;  // its letters grow in steps
            EXPECT_NEAR(80, size.width, is_text ? 5 : 1);
            if (geo_what_is_measured(element) == Measured::width_and_height) {
                EXPECT_NEAR(30, size.height, 1);
            }
            const LabelPoint place = geo_get_seen_place(scene, element);
            EXPECT_EQ(20, place.x);
            EXPECT_EQ(35, place.y);
            EXPECT_TRUE(geo_lies_on_label(scene, element));
            geo_set_seen_place(scene, element, {290, 35});
            EXPECT_FALSE(geo_lies_on_label(scene, element));
        }
    }
}

class Stack : public testing::TestWithParam<int> {
protected:
    Stack() : label(GetParam()) {}

    // Pictures 20 units high, seen at these heights
    void add(std::initializer_list<int> tops)
    {
        for (const int top : tops) {
            ElementRecord picture = element_at(ElementKind::picture, 0, 0, 94, 63);
            geo_set_seen_size(label.scene(), picture, {30, 20});
            geo_set_seen_place(label.scene(), picture, {40, top});
            label.document.elements().push_back(picture);
            all.push_back(static_cast<int>(all.size()));
        }
    }
    std::vector<int> tops() const
    {
        std::vector<int> tops;
        for (const ElementRecord& element : label.document.elements())
            tops.push_back(geo_get_seen_place(label.scene(), element).y);
        return tops;
    }
    SampleLabel label;
    Selection all;
};

TEST_P(Stack, KeepsTheOrderInWhichElementsAreSeen)
{
    add({40, 10, 10});
    EXPECT_TRUE(geo_stack_by_lines(label.document, label.view, all, 30, StackFrom::top));
    EXPECT_EQ((std::vector{70, 10, 40}), tops());
    EXPECT_FALSE(geo_stack_by_lines(label.document, label.view, all, 40, StackFrom::bottom)) << "above the label";
    EXPECT_FALSE(geo_stack_by_lines(label.document, label.view, all, 200, StackFrom::top)) << "below the label";
    EXPECT_EQ((std::vector{70, 10, 40}), tops());
    EXPECT_TRUE(geo_stack_by_lines(label.document, label.view, all, 15, StackFrom::bottom));
    EXPECT_EQ((std::vector{70, 40, 55}), tops());
    EXPECT_TRUE(geo_stack_with_gap(label.document, label.view, all, 5));
    EXPECT_EQ((std::vector{90, 40, 65}), tops());
    EXPECT_FALSE(geo_stack_with_gap(label.document, label.view, all, 150));
}

TEST_P(Stack, BeginsOnTheLabelUnlessItIsLinesOfText)
{
    const FixedFont font;
    const auto element = [&](int index) -> ElementRecord& { return label.document.elements()[index]; };
    add({-5, 30});
    EXPECT_TRUE(geo_stack_by_lines(label.document, label.view, all, 30, StackFrom::top));
    EXPECT_EQ((std::vector{0, 30}), tops());
    geo_set_seen_place(label.scene(), element(0), {40, -5});
    EXPECT_TRUE(geo_stack_with_gap(label.document, label.view, all, 5));
    EXPECT_EQ((std::vector{0, 25}), tops());

    for (const ElementKind kind : {ElementKind::text, ElementKind::db_field}) {
        for (const int line : all) {
            element(line) = element_at(kind, 0, 0);
            geo_place_rotated(label.scene(), element(line));
            geo_set_seen_place(label.scene(), element(line), {40, 50 * line - 5});
        }
        EXPECT_TRUE(geo_stack_with_gap(label.document, label.view, all, 400)) << "the user sees it";
        EXPECT_EQ(-5, tops()[0]);
        EXPECT_NEAR(tops()[1], -5 + 32 + 400, 2);
    }
}

TEST_P(Stack, KeepsTheLinesOfATable)
{
    add({10, 12, 30, 31, 42});
    for (const int price : {1, 3})
        geo_set_seen_place(label.scene(), label.document.elements()[price], {80, tops()[price]});
    geo_set_seen_place(label.scene(), label.document.elements()[4], {5, 42});  // beside them, but lower
    EXPECT_TRUE(geo_stack_by_lines(label.document, label.view, all, 30, StackFrom::top));
    EXPECT_EQ((std::vector{10, 12, 40, 41, 70}), tops());
    EXPECT_TRUE(geo_stack_with_gap(label.document, label.view, all, 5));
    EXPECT_EQ((std::vector{10, 12, 37, 38, 63}), tops());
}

TEST_P(Stack, GivesOneRowTheSameGaps)
{
    add({40, 41, 40});
    const int lefts[] = {90, 10, 45};
    for (const int i : all)
        geo_set_seen_place(label.scene(), label.document.elements()[i], {lefts[i], tops()[i]});
    EXPECT_TRUE(geo_stack_with_gap(label.document, label.view, all, 4));
    EXPECT_FALSE(geo_stack_with_gap(label.document, label.view, all, 1000)) << "beyond the label";
    std::vector<int> placed;
    for (const ElementRecord& element : label.document.elements())
        placed.push_back(geo_get_seen_place(label.scene(), element).x);
    EXPECT_EQ((std::vector{78, 10, 44}), placed);
    EXPECT_EQ((std::vector{40, 41, 40}), tops());
}

TEST_P(Stack, GroupsMoveTogether)
{
    add({10, 15, 60});
    geo_group_elements(label.document.elements(), std::vector{0, 1});
    EXPECT_TRUE(geo_stack_with_gap(label.document, label.view, all, 5));
    EXPECT_EQ((std::vector{10, 15, 40}), tops());
}

TEST_P(Stack, GoesToTheNearerEdge)
{
    add({40, 150});
    const int height = geo_unit_view(label.document, GetParam()).shown_height_px();
    EXPECT_TRUE(geo_move_to_edges(label.document, label.view, all, SeenAxis::vertical, 10));
    EXPECT_EQ((std::vector{10, height - 30}), tops());
    EXPECT_FALSE(geo_move_to_edges(label.document, label.view, all, SeenAxis::vertical, height / 2 + 1));
    EXPECT_TRUE(geo_move_to_edges(label.document, label.view, all, SeenAxis::horizontal, 7));
    EXPECT_EQ(7, geo_get_seen_place(label.scene(), label.document.elements()[0]).x);
}

INSTANTIATE_TEST_SUITE_P(Turned, Stack, testing::Values(0, 90, 180, 270));
