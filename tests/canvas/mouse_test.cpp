#include "canvas/mouse.h"
#include "canvas/label_change.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

#include "barcode/series.h"
#include "barcode/series_type.h"
#include "canvas/double_click.h"
#include "canvas/drop.h"
#include "canvas/element_clipboard.h"
#include "canvas/gestures.h"
#include "canvas/handles.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/text_place.h"
#include "canvas/view_aids.h"
#include "canvas/work_areas.h"
#include "doc/seen_help_line.h"
#include "geometry/blocks.h"
#include "geometry/centring.h"
#include "geometry/fixed_font.h"
#include "geometry/groups.h"
#include "geometry/new_element_fit.h"
#include "geometry/overhang.h"
#include "geometry/sample_label.h"
#include "geometry/turning.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/text.h"
#include "ui.h"
#include "work_surface.h"

static ElementRecord box_at(int left, int top) { return element_at(ElementKind::barcode, left, top, 60, 40); }

class TurnedWorkSurface : public testing::TestWithParam<int> {
protected:
    FixedFont font;
    WorkSurface surface{GetParam()};

    RECT box_around_both()
    {
        RECT both;
        const RECT first = surface.box(0), second = surface.box(1);
        UnionRect(&both, &first, &second);
        return both;
    }
};
INSTANTIATE_TEST_SUITE_P(, TurnedWorkSurface, testing::Values(0, 90, 180, 270));

TEST_P(TurnedWorkSurface, SelectionFollowsThePointer)
{
    surface.add(box_at(50, 60));
    surface.right_click(surface.middle(0));
    ASSERT_EQ(g_open.selection, Selection{0});
    const RECT before = surface.box(0);
    const POINT from = surface.middle(0);
    surface.drag(from, {from.x + 30, from.y - 12});
    EXPECT_EQ(surface.box(0).left, before.left + 30);
    EXPECT_EQ(surface.box(0).top, before.top - 12);

    surface.hold(surface.middle(0));
    surface.move({5000, 0});  // not beyond the label
    surface.release({10, 10});
    EXPECT_LE(surface.box(0).right, g_open.view.shown_width_px());
    EXPECT_GE(surface.box(0).right, g_open.view.shown_width_px() - 2);
    undo_step_back();
    undo_step_back();
    EXPECT_EQ(surface.box(0).left, before.left);
}

TEST_P(TurnedWorkSurface, WhatIsPulledAgainstTheEdgeStaysSelected)
{
    surface.add(box_at(50, 60));
    surface.add(box_at(110, 90));
    canvas_select({0, 1});
    for (const char* pull : {"to the edge", "once more"}) {
        const POINT from = surface.middle(0);
        surface.drag(from, {2, from.y});
        EXPECT_LE(surface.box(0).left, 2) << pull;
        EXPECT_EQ(g_open.selection, (Selection{0, 1})) << pull;
    }
}

TEST_P(TurnedWorkSurface, ShapesLieWhereTheyWereDrawn)
{
    struct {
        int form;
        POINT from, to;
        RECT seen;
    } cases[] = {{form_line, {60, 100}, {120, 40}, {60, 40, 120, 100}},
                 {form_ellipse, {120, 100}, {60, 40}, {60, 40, 120, 100}},
                 {form_square, {100, 100}, {60, 20}, {60, 60, 100, 100}},
                 {form_rectangle, {60, 100}, {-30, 40}, {0, 40, 60, 100}}};  // let go beside the label
    for (const auto& row : cases) {
        Tool tool = {ToolMode::draw_shape};
        tool.shape.kind = ElementKind::shape;
        tool.shape.set_pen_width(1);
        ShapeCode{row.form, fill_none}.put_into(tool.shape);
        canvas_set_tool(tool);
        surface.drag(row.from, row.to);
        const RECT box = surface.box(static_cast<int>(surface.elements().size()) - 1);
        EXPECT_NEAR(box.left, row.seen.left, 1) << row.form;
        EXPECT_NEAR(box.top, row.seen.top, 1) << row.form;
        EXPECT_NEAR(box.right, row.seen.right, 1) << row.form;
        EXPECT_NEAR(box.bottom, row.seen.bottom, 1) << row.form;
    }
    EXPECT_EQ(g_canvas.tool.mode, ToolMode::draw_shape);  // the next box draws another
}

TEST_P(TurnedWorkSurface, EndsOfLinesFollowThePointer)
{
    constexpr int any_way = 0, level = 1, upright = 2;  // as they are seen
    struct {
        int direction;
        POINT drawn, moved;  // its second end
    } cases[] = {{any_way, {120, 60}, {200, 150}}, {level, {120, 100}, {200, 100}}, {upright, {60, 60}, {60, 150}}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.direction);
        const int line = static_cast<int>(surface.elements().size());
        Tool tool = {ToolMode::draw_shape};
        tool.shape.kind = ElementKind::shape;
        tool.shape.set_pen_width(1);
        tool.shape.set_kept_direction(row.direction);
        ShapeCode{form_line, fill_none}.put_into(tool.shape);
        canvas_set_tool(tool);
        surface.drag({60, 100}, {120, 60});
        canvas_set_tool(ToolMode::select);
        canvas_select({line});
        surface.drag(row.drawn, {200, 150});
        const RECT box = surface.box(line);
        EXPECT_NEAR(box.left, 60, 1);
        EXPECT_NEAR(box.top, 100, 1);
        EXPECT_NEAR(box.right, row.moved.x, 1);
        EXPECT_NEAR(box.bottom, row.moved.y, 1);
        undo_step_back();
        EXPECT_NEAR(surface.box(line).top, row.drawn.y, 1);
    }
}

TEST_P(TurnedWorkSurface, FreehandLinesGoWhereThePointerWent)
{
    const std::vector<POINT> way = {{40, 50}, {70, 110}, {100, 60}};
    canvas_set_tool(ToolMode::freehand);
    surface.press(way[0]);
    surface.move(way[1]);
    surface.move(way[2]);
    surface.release(way[2]);
    ASSERT_EQ(surface.elements().size(), 1u);
    const auto points = geo_get_polygon_points(g_open.scene(), surface.elements()[0]);
    ASSERT_GE(points.size(), way.size());
    for (size_t i = 0; i < way.size(); ++i) {
        EXPECT_NEAR(points[i].x, way[i].x, 1) << i;
        EXPECT_NEAR(points[i].y, way[i].y, 1) << i;
    }

    surface.press(way[0]);
    surface.move({-30, 50});
    surface.release({-30, 50});  // over the desk
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(surface.box(1).left, 0);
}

TEST_P(TurnedWorkSurface, AllElementsAreThoseThatBeginInTheWorkArea)
{
    surface.add(box_at(10, 10));  // only ends there
    canvas_set_tool(ToolMode::frame_work_area);
    surface.drag({50, 40}, {200, 180});
    for (const ElementKind kind : {ElementKind::barcode, ElementKind::text}) {  // as dialogs insert them: in its corner
        ElementRecord element = element_at(kind, 0, 0, 60, 40);
        element.text = "EAN 13";
        canvas_place_new_element(element);
        canvas_insert_element(std::move(element));
    }
    for (const int angle : {90, 180}) {  // dragged into that corner
        ElementRecord turned = element_at(ElementKind::text, 150, 150);
        turned.angle = angle;
        surface.add(turned);
        canvas_set_tool(ToolMode::select);
        canvas_select({static_cast<int>(surface.elements().size()) - 1});
        const RECT box = surface.box(g_open.selection[0]);
        surface.drag({(box.left + box.right) / 2, (box.top + box.bottom) / 2}, {1, 1});
    }
    surface.click({180, 160});  // begins a text, which is empty yet
    ASSERT_EQ(surface.elements().size(), 6u);
    EXPECT_EQ(canvas_all_elements(), (Selection{1, 2, 3, 4}));
}

TEST_P(TurnedWorkSurface, WorkAreasAreFramedAndChangedByTheirCorners)
{
    surface.add(box_at(60, 50));
    surface.add(box_at(150, 50));
    canvas_set_tool(ToolMode::frame_work_area);
    surface.drag({130, 120}, {50, 40});
    EXPECT_TRUE(canvas_point_in_work_area({52, 42}));
    EXPECT_TRUE(canvas_point_in_work_area({128, 118}));
    for (const POINT outside : {POINT{47, 80}, POINT{133, 80}, POINT{90, 37}, POINT{90, 123}})
        EXPECT_FALSE(canvas_point_in_work_area(outside)) << outside.x << "," << outside.y;
    EXPECT_EQ(canvas_all_elements(), Selection{0});

    canvas_set_tool(ToolMode::select);
    canvas_select({});
    surface.drag({130, 120}, {215, 140});
    EXPECT_TRUE(canvas_point_in_work_area({52, 42}));
    EXPECT_TRUE(canvas_point_in_work_area({212, 137}));
    EXPECT_EQ(canvas_all_elements(), (Selection{0, 1}));
    undo_step_back();
    EXPECT_FALSE(canvas_point_in_work_area({212, 137}));

    const WorkArea own = g_open.document.work_area().value();
    canvas_set_work_surface_margins(g_open.document, 20, 20, true);  // takes no area of the user's
    EXPECT_EQ(g_open.document.work_areas[0].width, own.width);
    EXPECT_EQ(g_open.document.work_areas[0].x, own.x + 10);
}

TEST_P(TurnedWorkSurface, NewElementsBeginInTheWorkAreaOrWhereTheUserTypes)
{
    const auto corner_of_new = [&] {
        ElementRecord element = box_at(0, 0);
        canvas_place_new_element(element);
        surface.elements().push_back(element);
        const int added = static_cast<int>(surface.elements().size()) - 1;
        const RECT box = surface.box(added);
        EXPECT_EQ(1, std::ranges::count(canvas_all_elements(), added)) << "it lies in the work area";
        surface.elements().pop_back();
        return box;
    };
    canvas_set_tool(ToolMode::frame_work_area);
    surface.drag({50, 40}, {180, 150});
    EXPECT_NEAR(corner_of_new().left, 50, 1);
    EXPECT_NEAR(corner_of_new().top, 40, 1);
    surface.click({90, 70});
    EXPECT_NEAR(corner_of_new().left, 90, 1);
    EXPECT_NEAR(corner_of_new().top, 70, 1);
}

static void begin_placing_two_pictures()
{
    Document source;
    source.elements() = {element_at(ElementKind::picture, 10, 10, 125, 125),
                         element_at(ElementKind::picture, 50, 30, 125, 125)};  // together 80 x 60
    canvas_take_elements(source, {0, 1});
    canvas_set_tool(ToolMode::place_import);
}

TEST_P(TurnedWorkSurface, ImportedElementsFillTheirFrame)
{
    begin_placing_two_pictures();
    surface.drag({30, 40}, {190, 160});
    ASSERT_EQ(surface.elements().size(), 2u);
    const RECT all = box_around_both();
    EXPECT_NEAR(all.left, 30, 3);
    EXPECT_NEAR(all.top, 40, 3);
    EXPECT_LE(all.right, 193);
    EXPECT_LE(all.bottom, 163);
    EXPECT_TRUE(all.right > 184 || all.bottom > 154);
}

TEST_P(TurnedWorkSurface, ImportedElementsFillTheLabelWhenTheirFrameEndsBesideIt)
{
    Document source;
    source.elements() = {element_at(ElementKind::picture, 10, 10, 375, 250)};
    canvas_take_elements(source, {0});
    canvas_set_tool(ToolMode::place_import);
    const int width = g_open.view.shown_width_px(), height = g_open.view.shown_height_px();
    surface.drag({20, 20}, {width + 15, height + 15});
    ASSERT_EQ(surface.elements().size(), 1u);
    const RECT box = surface.box(0);
    EXPECT_NEAR(box.left, 20, 3);
    EXPECT_NEAR(box.top, 20, 3);
    EXPECT_LE(box.right, width);
    EXPECT_LE(box.bottom, height);
    EXPECT_TRUE(box.right > width - 8 || box.bottom > height - 8);
    EXPECT_EQ(g_canvas.tool.mode, ToolMode::select);
}

TEST_P(TurnedWorkSurface, ImportedElementsKeepTheirSizeWhereTheUserClicks)
{
    begin_placing_two_pictures();
    surface.drag({30, 40}, {32, 39});  // as a click may be
    ASSERT_EQ(surface.elements().size(), 2u);
    const RECT all = box_around_both();
    EXPECT_NEAR(all.left, 30, 1);
    EXPECT_NEAR(all.top, 40, 1);
    EXPECT_EQ(surface.elements()[1].box_width, 125);
    EXPECT_EQ(g_canvas.tool.mode, ToolMode::select);
    undo_step_back();
    EXPECT_TRUE(surface.elements().empty());
}

TEST_P(TurnedWorkSurface, CircleOfATextFollowsItsHandle)
{
    ElementRecord arc = element_at(ElementKind::text, 60, 110);
    arc.arc_amount = 3.78f, arc.arc_radius = 30;
    surface.elements().push_back(arc);
    canvas_set_tool(ToolMode::select);
    canvas_select({0});
    const auto handle = [] {
        const auto handles = geo_get_handles(g_open.scene(), g_open.selection);
        return *std::ranges::find(handles, Handle::arc_end, &Handle::role);
    };
    const Handle before = handle();
    const POINT to = {before.fixed.x + 48, before.fixed.y + 64};  // 80 px from the middle
    surface.drag(before.at, to);
    EXPECT_NEAR(handle().at.x, to.x, 3);
    EXPECT_NEAR(handle().at.y, to.y, 3);
    EXPECT_NEAR(handle().fixed.x, before.fixed.x, 2);
    EXPECT_NEAR(handle().fixed.y, before.fixed.y, 2);
    const ElementRecord bent = surface.elements()[0];
    surface.drag(to, {to.x + 500, to.y});  // it would leave the label
    EXPECT_EQ(surface.elements()[0], bent);
}

TEST_P(TurnedWorkSurface, PolygonByClicksEndsAtItsFirstPoint)
{
    canvas_set_tool(ToolMode::polygon_by_clicks);
    const std::vector<POINT> corners = {{40, 50}, {110, 60}, {80, 120}};
    surface.click(corners[0]);  // twice: only one corner
    for (const POINT corner : corners)
        surface.click(corner);
    EXPECT_TRUE(surface.elements().empty());
    surface.click({41, 49});
    ASSERT_EQ(surface.elements().size(), 1u);
    const auto points = geo_get_polygon_points(g_open.scene(), surface.elements()[0]);
    ASSERT_EQ(points.size(), 4u);
    for (size_t i = 0; i < corners.size(); ++i) {
        EXPECT_NEAR(points[i].x, corners[i].x, 1) << i;
        EXPECT_NEAR(points[i].y, corners[i].y, 1) << i;
    }
    EXPECT_NE(g_canvas.tool.mode, ToolMode::polygon_by_clicks);
    EXPECT_FALSE(g_canvas.gesture);

    canvas_select({0});
    surface.drag(points[1], {points[1].x + 20, points[1].y + 10});
    const auto moved = geo_get_polygon_points(g_open.scene(), surface.elements()[0]);
    EXPECT_NEAR(moved[1].x, points[1].x + 20, 1);
    EXPECT_NEAR(moved[0].x, points[0].x, 1);
    EXPECT_NEAR(moved[2].y, points[2].y, 1);

    g_open.document.set_work_area({0, 20, 20, 260, 160});
    surface.drag(moved[1], {g_open.view.shown_width_px() - 3, moved[1].y});
    const RECT room = geo_get_room(g_open.document, g_open.view);
    EXPECT_NEAR(surface.box(0).right, room.right, 2);
}

TEST_P(TurnedWorkSurface, FontGrowsWithTheCornerOfAText)
{
    surface.add(element_at(ElementKind::text, 40, 50));
    canvas_select({0});
    const RECT before = surface.box(0);
    surface.drag({before.right, before.bottom}, {before.right + 60, before.bottom + 30});
    const RECT after = surface.box(0);
    EXPECT_GT(height_of(after), height_of(before) + 10);
    EXPECT_LE(width_of(after), width_of(before) + 62);
    EXPECT_NEAR(after.left, before.left, 1);
    EXPECT_NEAR(after.top, before.top, 1);
}

TEST_P(TurnedWorkSurface, ATextWhoseCornerIsBroughtBackKeepsItsLetters)
{
    surface.add(element_at(ElementKind::text, 40, 50)).font_height = -61;
    canvas_select({0});
    const POINT corner = {surface.box(0).right, surface.box(0).bottom};
    surface.press(corner);
    surface.move({corner.x + 60, corner.y + 30});
    surface.move(corner);
    surface.release(corner);
    EXPECT_EQ(surface.elements()[0].font_height, -61);
    EXPECT_EQ(undo_step_count(), 0);
}

TEST_P(TurnedWorkSurface, ClickBeginsATextThere)
{
    surface.click({50, 40});
    ASSERT_EQ(surface.elements().size(), 1u);
    EXPECT_NEAR(surface.box(0).left, 50, 1);
    EXPECT_NEAR(surface.box(0).top, 40, 1);
    EXPECT_TRUE(g_canvas.caret_shown);
    surface.click({90, 70});  // nothing was typed: no empty texts pile up
    EXPECT_EQ(surface.elements().size(), 1u);
}

TEST_P(TurnedWorkSurface, ClickTakesAPictureInsideAFrame)
{
    ElementRecord frame = element_at(ElementKind::shape, 0, 0);
    ShapeCode{form_rectangle, fill_none}.put_into(frame);
    frame.set_ends({10, 10}, {210, 210});
    frame.weight = 1;
    shape_update_line_bounds(frame);
    surface.elements().push_back(frame);
    surface.add(element_at(ElementKind::picture, 40, 50, 250, 125));  // 80 x 40 px
    const POINT middle = surface.middle(1), inside = {150, 150};

    surface.click(middle);
    EXPECT_EQ(g_open.selection, Selection{1});
    surface.click(inside);
    EXPECT_TRUE(g_open.selection.empty());
    ASSERT_EQ(surface.elements().size(), 3u);  // a text begins there
    surface.drag(middle, {middle.x + 30, middle.y + 10});
    EXPECT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(surface.middle(1).x, middle.x + 30);

    surface.click(surface.middle(1));
    SendMessageA(g_canvas.canvas, WM_CHAR, 'A', 0);
    ASSERT_EQ(surface.elements().size(), 3u);
    EXPECT_NEAR(surface.box(2).left, middle.x + 30, 1);

    const RECT line = surface.box(0);
    surface.click({line.left, (line.top + line.bottom) / 2});
    EXPECT_EQ(g_open.selection, Selection{0});
    surface.click({surface.box(1).left + 4, surface.middle(1).y});  // inside the frame that is selected
    EXPECT_EQ(g_open.selection, Selection{1});
    surface.click(surface.middle(2));  // the text on the picture that is selected
    EXPECT_TRUE(g_open.selection.empty());
    EXPECT_EQ(g_open.current_element, 2);
    EXPECT_TRUE(g_canvas.caret_shown);
}

TEST_P(TurnedWorkSurface, WhatLiesOnTopIsClickedAndMovedAlone)
{
    constexpr int ground = 0, heading = 1, picture = 2;
    ElementRecord coloured = element_at(ElementKind::shape, 0, 0);
    ShapeCode{form_rectangle, fill_color}.put_into(coloured);
    coloured.set_ends(geo_get_line_end_at(g_open.view, {20, 20}), geo_get_line_end_at(g_open.view, {200, 200}));
    shape_update_line_bounds(coloured);
    surface.elements().push_back(coloured);
    surface.add(element_at(ElementKind::text, 40, 40));
    surface.add(element_at(ElementKind::picture, 60, 100, 125, 125));
    const auto shift = [](POINT at, int right) { return POINT{at.x + right, at.y}; };
    const RECT ground_box = surface.box(ground);

    for (const int element : {heading, picture}) {
        canvas_select({});
        surface.right_click(surface.middle(element));
        EXPECT_EQ(g_open.selection, Selection{element});
        canvas_select({ground});
        surface.click(surface.middle(element));
        EXPECT_EQ(g_canvas.caret_shown, element == heading);
        EXPECT_EQ(g_open.current_element, element);

        const POINT before = surface.middle(element);
        surface.drag(before, shift(before, 3));  // the hand jerks
        EXPECT_EQ(surface.middle(element).x, before.x);
        surface.drag(before, shift(before, 20));
        EXPECT_EQ(surface.middle(element).x, before.x + 20);
        EXPECT_EQ(g_open.selection, Selection{element});
        EXPECT_EQ(surface.box(ground).left, ground_box.left);
    }
    surface.click(surface.middle(heading));
    EXPECT_TRUE(g_canvas.caret_shown) << "also after it was moved";

    const POINT corner = {ground_box.left + 3, ground_box.top + 3};
    surface.send(WM_RBUTTONDOWN, corner, MK_RBUTTON);
    surface.send(WM_MOUSEMOVE, {ground_box.right - 3, ground_box.bottom - 3}, MK_RBUTTON);
    surface.send(WM_RBUTTONUP, {ground_box.right - 3, ground_box.bottom - 3}, 0);
    EXPECT_EQ(g_open.selection, (Selection{heading, picture})) << "a frame, though it begins on the ground";

    surface.send(WM_RBUTTONDOWN, corner, MK_LBUTTON | MK_RBUTTON);
    surface.send(WM_LBUTTONUP, corner, MK_RBUTTON);
    EXPECT_TRUE(g_canvas.gesture) << "the right button has begun it";
    surface.send(WM_RBUTTONUP, corner, MK_LBUTTON);
    EXPECT_FALSE(g_canvas.gesture) << "the left one is called held after a double click has closed a dialog";
}

struct WorkSurfaceTest : testing::Test {
    FixedFont font;
    WorkSurface surface;
};

TEST_F(WorkSurfaceTest, GesturesThatCannotFinishChangeNothing)
{
    surface.add(box_at(50, 60));
    canvas_select({0});
    const Document before = g_open.document;

    surface.hold(surface.middle(0));
    surface.move({200, 100});
    ReleaseCapture();  // another window takes the mouse
    EXPECT_FALSE(g_canvas.gesture);
    surface.release({200, 100});
    EXPECT_EQ(g_open.document, before);

    surface.hold(surface.middle(0));
    surface.move({200, 100});
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_ESCAPE, 0);
    surface.release({200, 100});
    EXPECT_EQ(g_open.document, before);

    surface.drag(surface.middle(0), surface.middle(0));
    EXPECT_EQ(undo_step_count(), 0);

    canvas_set_tool(ToolMode::draw_shape);
    surface.hold({20, 20});
    surface.move({80, 80});
    surface.release({-2000, 90});  // over another window
    EXPECT_EQ(g_open.document, before);
    EXPECT_FALSE(g_canvas.gesture);
    EXPECT_EQ(g_canvas.tool.mode, ToolMode::type_text);

    surface.elements()[0].set_state(state_locked, true);
    g_open.selection = {0};
    g_canvas.tool = {ToolMode::select};
    surface.hold({80, 80});
    EXPECT_FALSE(g_canvas.gesture);
    EXPECT_TRUE(g_open.selection.empty());
}

TEST_F(WorkSurfaceTest, WhoHasDrawnAFrameClicksIntoItAndWrites)
{
    Tool tool = {ToolMode::draw_shape};
    tool.shape.kind = ElementKind::shape;
    tool.shape.set_pen_width(1);
    ShapeCode{form_rectangle, fill_none}.put_into(tool.shape);
    canvas_set_tool(tool);
    surface.drag({20, 20}, {200, 150});
    surface.click({60, 60});
    SendMessageA(g_canvas.canvas, WM_CHAR, 'K', 0);
    ASSERT_EQ(surface.elements().size(), 2u);
    EXPECT_EQ(surface.elements()[1].text, "K");
}

TEST_F(WorkSurfaceTest, ANumberBehindTypedWordsIsAWordUnlessTheyJoinIt)
{
    const struct {
        const char* words;
        bool is_apart;
    } cases[] = {{"Regal", true}, {"4,90 \x80", true}, {"Nr.:", true},
                 {"R-", false},   {"2027/", false},    {"Nr. ", false}};
    for (const auto& [words, is_apart] : cases) {
        ElementRecord typed = element_at(ElementKind::text, 10, 40);
        typed.text = words;
        surface.elements() = {typed};
        canvas_place_caret(0, static_cast<int>(typed.text.size()));
        ElementRecord number = typed;
        number.text = "7";
        canvas_place_new_element(number);
        EXPECT_EQ(number.left > surface.box(0).right + 1, is_apart) << words;
    }
}

TEST_F(WorkSurfaceTest, TheStatusBarForgetsWhereADragWentHoweverItEnds)
{
    static bool shows_drag;
    const auto show_place = std::exchange(g_canvas_events.show_place, [](LabelPoint) { shows_drag = true; });
    const auto update_menus = std::exchange(g_document_events.update_menus, [] { shows_drag = false; });
    surface.add(box_at(50, 60));
    for (const POINT end : {POINT{200, 100}, POINT{200, -2000}}) {  // on the label, over another window
        canvas_select({0});
        surface.drag(surface.middle(0), end);
        EXPECT_FALSE(shows_drag) << end.y;
    }
    g_canvas_events.show_place = show_place;
    g_document_events.update_menus = update_menus;
}

TEST_F(WorkSurfaceTest, CentredLetteringStaysSelectedForADoubleClick)
{
    ElementRecord lettering = element_at(ElementKind::text, 50, 100, 0, 0);
    lettering.text = "Sommer", lettering.ref_a = 16, lettering.arc_amount = 3.78f, lettering.arc_radius = 60;
    lettering.set_state(state_centred, true);
    surface.add(lettering);
    canvas_select({0});
    const POINT first_letter = geo_get_arc_outline(g_open.scene(), surface.elements()[0])[3];
    surface.click(first_letter);
    EXPECT_EQ(g_open.selection, Selection{0});
    EXPECT_EQ(g_canvas.tool.mode, ToolMode::select);
}

TEST_F(WorkSurfaceTest, WhatLiesWithinCentredLetteringIsClickedWhileThatIsSelected)
{
    ElementRecord lettering = element_at(ElementKind::text, 20, 100, 0, 0);
    lettering.text = "Sommer", lettering.ref_a = 16, lettering.arc_amount = 3.78f, lettering.arc_radius = 80;
    lettering.set_state(state_centred, true);
    surface.add(lettering);
    surface.add(box_at(80, 80));
    canvas_select({0});
    const RECT before = surface.box(1);
    surface.drag(surface.middle(1), {surface.middle(1).x + 10, surface.middle(1).y});
    EXPECT_EQ(g_open.selection, Selection{1});
    EXPECT_EQ(surface.box(1).left, before.left + 10);

    canvas_select({0});
    surface.click({60, 60});  // an empty place
    EXPECT_TRUE(g_open.selection.empty());
    EXPECT_EQ(surface.elements().size(), 3U) << "no text begins there";
}

TEST_F(WorkSurfaceTest, LettersOfAFlatBowStayInSightWhileItTurns)
{
    ElementRecord arc = element_at(ElementKind::text, 10, 220);
    arc.text = "Sommerfest", arc.arc_amount = 1, arc.arc_radius = 400, arc.set_style(style_keeps_circle, true);
    ASSERT_TRUE(geo_bring_onto_label(g_open.scene(), arc));
    surface.add(arc);
    canvas_set_tool(ToolMode::select);
    canvas_select({0});
    const auto lies_in_sight = [&] { return geo_lies_on_label(g_open.scene(), surface.elements()[0]); };
    const POINT end = geo_get_arc_outline(g_open.scene(), surface.elements()[0])[0];
    surface.drag(end, {end.x + 120, 5});
    EXPECT_GT(surface.elements()[0].angle, 20);
    EXPECT_TRUE(lies_in_sight());
    for (int i = 0; i < 50; ++i)
        SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_HOME, 0);
    EXPECT_GT(surface.elements()[0].angle, 70);
    EXPECT_TRUE(lies_in_sight());
}

TEST_P(TurnedWorkSurface, ABentTextMovesWhereItsLettersHaveRoom)
{
    const int height = g_open.view.shown_height_px(), middle = g_open.view.shown_width_px() / 2;
    ElementRecord bow = element_at(ElementKind::text, 0, 0);
    bow.text = "Honig", bow.arc_amount = 1, bow.angle = 75;
    bow.arc_radius = bow.arc_extra = std::min(height, 2 * middle) / 2 - 30;
    surface.add(bow);
    geo_bring_onto_label(g_open.scene(), surface.elements()[0]);
    canvas_set_tool(ToolMode::select);
    const auto letters = [&] { return geo_get_bounds(geo_get_arc_outline(g_open.scene(), surface.elements()[0])); };
    for (const int edge : {0, 2 * middle}) {  // its circle would reach far beyond the label
        canvas_select({0});
        const RECT before = letters();
        surface.drag({(before.left + before.right) / 2, (before.top + before.bottom) / 2}, {edge, before.top});
        EXPECT_NEAR(edge == 0 ? letters().left : letters().right, edge, 2);
    }
}

TEST_P(TurnedWorkSurface, ABentTextIsFramedByItsLetters)
{
    const int width = g_open.view.shown_width_px(), height = g_open.view.shown_height_px();
    ElementRecord bow = element_at(ElementKind::text, width / 8, height / 4);
    bow.text = "Honig", bow.arc_amount = 1, bow.angle = 75;
    bow.arc_radius = bow.arc_extra = 45;
    surface.add(bow);
    const auto letters = [&] { return geo_get_bounds(geo_get_arc_outline(g_open.scene(), surface.elements()[0])); };
    canvas_set_tool(ToolMode::select);
    canvas_select({0});
    const POINT middle = {(letters().left + letters().right) / 2, (letters().top + letters().bottom) / 2};
    surface.drag(middle, {middle.x, middle.y + height - 20 - letters().bottom});
    canvas_select({});
    surface.send(WM_RBUTTONDOWN, {5, 5}, MK_RBUTTON);
    surface.send(WM_MOUSEMOVE, {width / 2, height / 2}, MK_RBUTTON);
    surface.send(WM_MOUSEMOVE, {width - 5, height - 5}, MK_RBUTTON);
    surface.send(WM_RBUTTONUP, {width - 5, height - 5}, 0);
    EXPECT_EQ(g_open.selection, Selection{0});  // its circle reaches beyond the label

    canvas_set_tool(ToolMode::frame_work_area);
    surface.drag({letters().left - 5, letters().top - 5}, {letters().right + 5, letters().bottom + 5});
    EXPECT_EQ(canvas_all_elements(), Selection{0});
}

TEST_F(WorkSurfaceTest, AFrameIsSeenWhicheverWayItIsDrawn)
{
    g_canvas.rulers = true;
    for (const POINT start : {POINT{10, 10}, {50, 10}, {10, 50}, {50, 50}}) {
        const GesturePtr frame = begin_frame(start);
        frame->move({60 - start.x, 60 - start.y});
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, 70, 70);
        PatBlt(dc, 0, 0, 70, 70, WHITENESS);
        SetROP2(dc, R2_NOT);
        frame->draw(dc);
        for (const POINT side : {POINT{30, 10}, {30, 50}, {10, 30}, {50, 30}})
            EXPECT_EQ(GetPixel(dc, side.x, side.y), 0U) << start.x << ' ' << start.y << ", " << side.x << ' ' << side.y;
    }
}

TEST_F(WorkSurfaceTest, TheOutlineOfACutOutIsSeenOnDarkAndLightPhotos)
{
    for (const COLORREF ground : {RGB(0, 0, 0), RGB(255, 255, 255)}) {
        g_canvas.tool = {.mode = ToolMode::polygon_by_clicks, .picture = 0};
        g_canvas.tool.shape.set_pen_color(ground);  // that of the last shape
        const GesturePtr outline = begin_drawing(ToolMode::polygon_by_clicks, {10, 10});
        outline->press_again({50, 10});
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, 70, 70);
        fill_area(dc, {0, 0, 70, 70}, ground);
        SetROP2(dc, R2_NOT);
        outline->draw(dc);
        EXPECT_NE(GetPixel(dc, 30, 10), ground);
    }
}

TEST(WorkSurfaceZoom, AClickWithThePenLeavesADot)
{
    for (const double zoom : {0.25, 1.0, 2.3}) {
        WorkSurface surface(0, zoom);
        canvas_set_tool(ToolMode::freehand);
        surface.drag({40, 50}, {40, 50});  // the system tells of moves where there are none
        ASSERT_EQ(surface.elements().size(), 1U) << zoom;
        EXPECT_GE(surface.elements()[0].box_width, 1) << zoom;
    }
}

TEST(WorkSurfaceZoom, AFrameToTheEdgesTakesWhatLiesThere)
{
    for (const double zoom : {0.31, 1.0, 2.3}) {
        WorkSurface surface(0, zoom);
        for (const POINT far_away : {POINT{-900, 100}, {900, 100}, {200, -900}, {200, 900}})
            for (const int radius : {0, 170, 300}) {
                ElementRecord text = element_at(ElementKind::text, far_away.x, far_away.y);
                text.text = "Sommerfest", text.arc_amount = radius != 0, text.arc_radius = radius;
                text.angle = radius != 0 ? 75 : 0;
                ASSERT_TRUE(geo_bring_onto_label(g_open.scene(), text));
                surface.add(text);
            }
        surface.add(element_at(ElementKind::text, -900, 100));  // nobody sees this one
        const GesturePtr frame = begin_frame({0, 0});
        frame->move({g_open.view.shown_width_px(), g_open.view.shown_height_px()});
        frame->finish();
        EXPECT_EQ(g_open.selection.size(), 12U) << zoom;
    }
}

TEST_F(WorkSurfaceTest, AFlatBowTurnsWhenItsHandleFollowsTheCircleOffTheLabel)
{
    ElementRecord arc = element_at(ElementKind::text, 40, 60);
    arc.text = "Sommer", arc.arc_amount = 1, arc.arc_radius = 300;
    arc.set_style(style_keeps_circle, true), arc.set_style(style_arc_other_side, true);
    surface.add(arc);
    canvas_set_tool(ToolMode::select);
    canvas_select({0});
    const Document before = g_open.document;
    surface.hold(geo_get_handles(g_open.scene(), g_open.selection).at(0).at);
    surface.move({110, 260});
    surface.release({110, 260});  // over the desk
    EXPECT_NEAR(surface.elements()[0].angle, 325, 5);
    EXPECT_TRUE(geo_lies_on_label(g_open.scene(), surface.elements()[0]));
    EXPECT_EQ(g_open.selection, Selection{0});
    undo_step_back();
    EXPECT_EQ(g_open.document, before);
}

TEST_F(WorkSurfaceTest, ABowNearTheEdgeTurnsWithoutLeavingItsPlace)
{
    ElementRecord arc = element_at(ElementKind::text, 30, 200);
    arc.text = "Sommer", arc.arc_amount = 1, arc.arc_radius = 70, arc.set_style(style_keeps_circle, true);
    arc.set_half_circle(1);  // the label has no room for the other half of its circle
    ASSERT_TRUE(geo_bring_onto_label(g_open.scene(), arc));
    ASSERT_EQ(arc.top, 200);
    surface.add(arc);
    canvas_select({0});
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_HOME, 0);
    const ElementRecord& turned = surface.elements()[0];
    EXPECT_EQ(turned.angle, 1);
    EXPECT_EQ(turned.top, 200);
    EXPECT_TRUE(geo_turn_element(g_open.scene(), surface.elements()[0], 30, Pivot::middle));
    EXPECT_EQ(turned.top, 200);
    EXPECT_LT(geo_get_overhang(g_open.scene(), turned).bottom, 0) << "the mouse can move it down";
}

TEST_F(WorkSurfaceTest, HomeAndEndTurnAnArcText)
{
    ElementRecord arc = element_at(ElementKind::text, 50, 100);
    arc.arc_amount = 3.78f, arc.arc_radius = 60, arc.angle = 359;
    surface.add(arc);
    canvas_set_tool(ToolMode::select);
    canvas_select({0});
    for (const int key : {VK_HOME, VK_HOME, VK_HOME, VK_END})
        SendMessageA(g_canvas.canvas, WM_KEYDOWN, key, 0);
    EXPECT_EQ(surface.elements()[0].angle, 1);
    undo_step_back();
    EXPECT_EQ(surface.elements()[0].angle, 359);
}

TEST_F(WorkSurfaceTest, ResizeReleasedBesideTheLabelEndsAtItsEdge)
{
    surface.add(element_at(ElementKind::picture, 50, 60, 200, 100));
    canvas_select({0});
    const RECT before = surface.box(0);
    surface.hold({before.left, (before.top + before.bottom) / 2});
    surface.move({-30, before.top});
    surface.release({-30, before.top});
    EXPECT_EQ(surface.box(0).left, 0);
    EXPECT_EQ(surface.box(0).right, before.right);
}

TEST_P(TurnedWorkSurface, WhatIsMarkedTogetherGrowsAsOneDrawing)
{
    ElementRecord line = shape_default();
    line.set_pen_width(4), line.set_ends({30, 90}, {70, 130});
    shape_update_line_bounds(line);
    surface.add(element_at(ElementKind::picture, 20, 20, 125, 125));
    surface.add(element_at(ElementKind::picture, 66, 30, 250, 125));
    surface.add(line);
    canvas_select({0, 1, 2});
    const RECT small = surface.box(0);
    surface.drag({small.right, small.bottom}, {small.right + 20, small.bottom + 20});
    const RECT grown[] = {{20, 20, 80, 80}, {89, 35, 209, 95}, {35, 125, 95, 185}};
    for (int i = 0; i < 3; ++i) {
        SCOPED_TRACE(i);
        EXPECT_NEAR(surface.box(i).left, grown[i].left, 2);
        EXPECT_NEAR(surface.box(i).top, grown[i].top, 2);
        EXPECT_NEAR(width_of(surface.box(i)), width_of(grown[i]), 2);
        EXPECT_NEAR(height_of(surface.box(i)), height_of(grown[i]), 2);
    }
    EXPECT_EQ(surface.elements()[2].pen_width(), 6);

    const auto handles = geo_get_handles(g_open.scene(), Selection{2});
    const POINT end = std::ranges::max(handles, {}, [](const Handle& handle) { return handle.at.y; }).at;
    surface.drag(end, {end.x + 300, end.y + 300});
    const Overhang out = geo_get_overhang(g_open.scene(), Selection{0, 1, 2});
    EXPECT_NEAR(std::max(out.right, out.bottom), 0, 4) << "until one of them reaches the edge";
    EXPECT_NEAR(width_of(surface.box(1)), 2 * width_of(surface.box(0)), 2);

    const RECT before = surface.box(0);
    surface.hold({before.right, before.bottom});
    SendMessageA(g_canvas.sheet_panel, WM_LBUTTONUP, 0, 0);  // there a single one becomes as large as the label
    EXPECT_EQ(surface.box(0).right, before.right);
}

TEST_P(TurnedWorkSurface, TheMouseLeavesRoomForTheLongestNumberOfASeries)
{
    ElementRecord series = element_at(ElementKind::running_number, 30, 30, 50, 20);
    series.sub_kind = series_code39, series.source = series.text = "8";
    series.series_count = 8, series.series_step = 1;
    surface.add(series);
    canvas_select({0});
    const POINT middle = surface.middle(0), edge = {g_open.view.shown_width_px() - 1, middle.y};
    const auto room = [&] { return -geo_get_overhang(g_open.scene(), surface.elements()[0]).right; };
    surface.drag(middle, edge);
    EXPECT_EQ(room(), 0);
    surface.drag(surface.middle(0), {60, middle.y});
    EXPECT_GT(room(), 50);
    surface.drag({surface.box(0).right, surface.box(0).bottom}, {edge.x, g_open.view.shown_height_px() - 1});
    EXPECT_NEAR(room(), 0, 3);
    EXPECT_GT(width_of(surface.box(0)), 60);
}

TEST_F(WorkSurfaceTest, ClicksWithCtrlOrShiftMarkOneMore)
{
    for (const int left : {20, 120, 220})
        surface.add(element_at(ElementKind::picture, left, 20, 250, 250));
    surface.click(surface.middle(0));
    for (const auto& [key, element] : {std::pair(MK_CONTROL, 1), {MK_SHIFT, 2}, {MK_CONTROL, 0}}) {
        surface.send(WM_MOUSEMOVE, surface.middle(element), 0);
        surface.send(WM_LBUTTONDOWN, surface.middle(element), MK_LBUTTON | key);
        surface.release(surface.middle(element));
    }
    EXPECT_EQ(g_open.selection, (Selection{1, 2}));

    const POINT from = surface.middle(0), others[] = {surface.middle(1), surface.middle(2)};
    surface.send(WM_LBUTTONDOWN, from, MK_LBUTTON | MK_SHIFT);
    surface.move({from.x, from.y + 20});
    surface.release({from.x, from.y + 20});
    EXPECT_EQ(surface.middle(0).y, from.y + 20);
    EXPECT_EQ(surface.middle(1).y, others[0].y + 20);
    EXPECT_EQ(surface.middle(2).y, others[1].y + 20);

    surface.click(surface.middle(1));
    EXPECT_EQ(g_open.selection, Selection{1}) << "one of several";
}

// The button stays down for long, and the mouse stirs a little.
static void click_slowly(WorkSurface& surface, POINT at, WPARAM keys)
{
    const bool by_right_button = keys & MK_RBUTTON;
    surface.send(WM_MOUSEMOVE, at, 0);
    surface.send(by_right_button ? WM_RBUTTONDOWN : WM_LBUTTONDOWN, at, keys);
    Sleep(320);
    surface.send(WM_MOUSEMOVE, {at.x + 1, at.y}, keys);
    surface.send(by_right_button ? WM_RBUTTONUP : WM_LBUTTONUP, {at.x + 1, at.y}, 0);
}

TEST_F(WorkSurfaceTest, SlowHandsMarkAndOpenTheMenu)
{
    static int menus;
    menus = 0;
    const auto show_menu = std::exchange(g_canvas_events.show_object_menu, [](POINT) { ++menus; });
    for (const int left : {20, 120, 220})
        surface.add(element_at(ElementKind::picture, left, 20, 250, 250));
    for (const WPARAM keys : {MK_RBUTTON, MK_LBUTTON | MK_CONTROL}) {
        canvas_select({0, 1});
        click_slowly(surface, surface.middle(2), keys);
        EXPECT_EQ(g_open.selection, (Selection{0, 1, 2})) << keys;
        click_slowly(surface, surface.middle(1), keys);
        EXPECT_EQ(g_open.selection, (Selection{0, 2})) << keys;
    }
    surface.add(element_at(ElementKind::text, 20, 180));
    canvas_select({});
    surface.send(WM_MOUSEMOVE, surface.middle(3), 0);
    surface.press(surface.middle(3));
    for (int i = 1; i <= 2; ++i) {
        Sleep(320);
        surface.move({surface.middle(3).x + 1, surface.middle(3).y});
    }
    surface.release(surface.middle(3));
    EXPECT_TRUE(g_canvas.caret_shown) << "the next letter would replace a text that is selected";
    canvas_select({0});
    click_slowly(surface, {200, 200}, MK_RBUTTON);
    EXPECT_EQ(menus, 1);
    EXPECT_FALSE(g_open.selection.empty()) << "the menu is for what is marked";
    g_canvas_events.show_object_menu = show_menu;
}

TEST_F(WorkSurfaceTest, WhoStillHoldsCtrlLosesNoMark)
{
    for (const int left : {20, 120, 220})
        surface.add(element_at(ElementKind::picture, left, 20, 250, 250));
    const auto drag = [&](POINT from, POINT to) {
        surface.send(WM_MOUSEMOVE, from, 0);
        surface.send(WM_LBUTTONDOWN, from, MK_LBUTTON | MK_CONTROL);
        surface.send(WM_MOUSEMOVE, to, MK_LBUTTON | MK_CONTROL);
        surface.release(to);
    };
    canvas_select({0, 1});
    const POINT marked = surface.middle(1), other = surface.middle(0);
    drag(marked, {marked.x, marked.y + 30});
    EXPECT_EQ(g_open.selection, (Selection{0, 1}));
    EXPECT_EQ(surface.middle(0).y, other.y + 30);

    drag({210, 150}, {310, 10});  // a frame round the third
    EXPECT_EQ(g_open.selection, (Selection{0, 1, 2}));
    SendMessageA(g_canvas.desk, WM_LBUTTONDOWN, MK_LBUTTON | MK_CONTROL, MAKELPARAM(700, 500));  // beside the label
    surface.release({600, 400});
    EXPECT_EQ(g_open.selection, (Selection{0, 1, 2}));
}

TEST_F(WorkSurfaceTest, AClickOnAHandleChangesNothingThoughTheHandJerks)
{
    surface.add(element_at(ElementKind::picture, 60, 60, 250, 250));
    canvas_select({0});
    const RECT before = surface.box(0);
    const POINT edge = {before.right, surface.middle(0).y};
    surface.drag(edge, {edge.x + 3, edge.y});
    EXPECT_EQ(surface.box(0).right, before.right);
    surface.hold(edge);
    surface.move({edge.x + 3, edge.y});
    surface.release({edge.x + 3, edge.y});
    EXPECT_EQ(surface.box(0).right, before.right + 3) << "slowly it is meant";

    ElementRecord line = element_at(ElementKind::shape, 0, 0);
    ShapeCode{form_line, fill_none}.put_into(line);
    line.set_pen_width(1);
    line.set_ends({60, 20}, {160, 20});
    const ElementRecord level = surface.add(line);
    canvas_select({1});
    surface.hold({162, 18});
    surface.move({162, 18});
    surface.release({162, 18});
    EXPECT_EQ(surface.elements()[1], level) << "beside its end, however slowly";
    surface.elements().pop_back();

    canvas_set_tool(ToolMode::frame_work_area);
    surface.drag({160, 40}, {300, 180});
    canvas_select({});
    surface.click({162, 42});  // where the work area has a corner
    ASSERT_EQ(surface.elements().size(), 2U);
    EXPECT_NEAR(surface.box(1).left, 162, 1);
}

TEST_F(WorkSurfaceTest, ACornerBesideTheLabelCostsNoneOfThoseBefore)
{
    canvas_set_tool(ToolMode::polygon_by_clicks);
    surface.click({40, 50});
    surface.click({100, 50});
    const auto on_desk = [](UINT message, POINT at) {
        MapWindowPoints(g_canvas.canvas, g_canvas.desk, &at, 1);
        SendMessageA(g_canvas.desk, message, 0, MAKELPARAM(at.x, at.y));
    };
    surface.press({60, 2});  // slips over the edge
    on_desk(WM_LBUTTONUP, {60, -2});
    on_desk(WM_LBUTTONDOWN, {30, -4});
    on_desk(WM_LBUTTONUP, {30, -4});
    surface.click({40, 50});
    ASSERT_EQ(surface.elements().size(), 1U);
    const auto points = geo_get_polygon_points(g_open.scene(), surface.elements()[0]);
    ASSERT_EQ(points.size(), 5U);
    EXPECT_NEAR(points[3].x, 30, 1);
    EXPECT_NEAR(points[3].y, 0, 1);
}

TEST_F(WorkSurfaceTest, ATouchpadScrollsAsFarAsAWheel)
{
    const auto turn = [](int delta, int times) {
        const int before = g_canvas.scroll.y;
        for (int i = 0; i < times; ++i)
            SendMessageA(g_canvas.desk, WM_MOUSEWHEEL, MAKEWPARAM(0, delta), 0);
        return g_canvas.scroll.y - before;
    };
    g_open.view.zoom = 0.2;
    canvas_update_layout();
    const int notch = turn(-WHEEL_DELTA, 1);
    EXPECT_GT(notch, 0);
    EXPECT_EQ(turn(-WHEEL_DELTA / 4, 4), notch);
}

// A wreath round a photo that stands slantwise
TEST_P(TurnedWorkSurface, ThroughTheHolesOfAPictureOneReachesWhatLiesBelow)
{
    const auto picture = [](int side, bool is_wreath) {
        DibDraft draft(side, side, 32);
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x)
                if (!is_wreath || std::min({x, y, side - 1 - x, side - 1 - y}) < side / 8)
                    draft.row(y)[x * 4 + 3] = 255;
        return draft.finish();
    };
    surface.add(element_at(ElementKind::picture, 60, 60, 250, 250)).bitmap = picture(40, false);
    surface.add(element_at(ElementKind::picture, 20, 20, 500, 500)).bitmap = picture(40, true);
    const RECT wreath = surface.box(1);
    surface.click(surface.middle(0));
    EXPECT_EQ(g_open.selection, Selection{0});
    surface.click({wreath.left + 5, wreath.top + 5});
    EXPECT_EQ(g_open.selection, Selection{1});
    canvas_select({});
    surface.click({wreath.left + 28, wreath.top + 28});  // nothing lies below
    EXPECT_EQ(g_open.selection, Selection{1});

    canvas_select({});
    const POINT from = surface.middle(0);
    surface.drag(from, {from.x + 10, from.y});
    EXPECT_NEAR(surface.middle(0).x, from.x + 10, 1);
    EXPECT_EQ(surface.box(1).left, wreath.left);
}

TEST_F(WorkSurfaceTest, RightButtonSelectsAndDrawsAFrame)
{
    surface.add(box_at(20, 20));
    surface.add(box_at(120, 20));
    surface.add(box_at(220, 100));
    surface.right_click(surface.middle(0));
    surface.right_click(surface.middle(1));
    EXPECT_EQ(g_open.selection, (Selection{0, 1}));
    surface.right_click(surface.middle(0));
    EXPECT_EQ(g_open.selection, Selection{1});

    geo_group_elements(surface.elements(), Selection{0, 2});
    surface.add(element_at(ElementKind::memo, 30, 30));  // not seen
    surface.send(WM_RBUTTONDOWN, {5, 90}, MK_RBUTTON);
    surface.send(WM_MOUSEMOVE, {60, 60}, MK_RBUTTON);
    surface.send(WM_MOUSEMOVE, {100, 5}, MK_RBUTTON);
    surface.send(WM_RBUTTONUP, {100, 5}, 0);
    EXPECT_EQ(g_open.selection, (Selection{0, 2}));  // the group comes whole
}

TEST_F(WorkSurfaceTest, AFrameBeginsBesideALabelThatAPhotoCovers)
{
    surface.add(element_at(ElementKind::picture, 0, 0, 1181, 709));
    surface.add(box_at(20, 20));
    surface.add(box_at(120, 20));
    canvas_select({0});
    const auto press_beside = [] {
        const POINT corner = g_canvas.canvas_corner();
        SendMessageA(g_canvas.desk, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(corner.x - 10, corner.y - 10));
    };
    press_beside();
    surface.release({-10, -10});
    EXPECT_TRUE(g_open.selection.empty());
    press_beside();
    surface.move({50, 30});
    surface.move({100, 100});
    surface.release({100, 100});
    EXPECT_EQ(g_open.selection, Selection{1});
}

TEST_F(WorkSurfaceTest, ARightClickWhereNothingLiesOpensTheMenuForWhatIsMarked)
{
    static int menus;
    menus = 0;
    const CanvasEvents before = std::exchange(g_canvas_events, {});
    g_canvas_events.show_object_menu = [](POINT) { ++menus; };
    surface.add(box_at(20, 20));
    surface.right_click(surface.middle(0));
    EXPECT_EQ(menus, 0);
    surface.right_click({200, 100});
    EXPECT_EQ(menus, 1);
    EXPECT_EQ(g_open.selection, Selection{0});
    surface.send(WM_RBUTTONDOWN, {5, 90}, MK_RBUTTON);
    surface.send(WM_MOUSEMOVE, {100, 5}, MK_RBUTTON);
    surface.send(WM_RBUTTONUP, {100, 5}, 0);
    EXPECT_EQ(menus, 1) << "a frame";
    g_canvas_events = before;

    surface.add(element_at(ElementKind::text, 30, 90));
    canvas_set_tool(ToolMode::select);
    canvas_select({0, 1});
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_ESCAPE, 0);
    for (const char key : {'\t', '!'})
        SendMessageA(g_canvas.canvas, WM_CHAR, key, 1);
    EXPECT_EQ(surface.elements()[1].text, "abcd!") << "Esc ends selecting";
}

TEST_F(WorkSurfaceTest, SeriesMoveAndGrowOnAllLabels)
{
    ElementRecord number = element_at(ElementKind::running_number, 30, 30, 60, 40);
    number.link_number = 5;
    for (LabelPosition& label : g_open.document.labels)
        label.elements = {number};
    canvas_select({0});
    surface.drag({50, 50}, {70, 60});
    for (const LabelPosition& label : g_open.document.labels)
        EXPECT_EQ(label.elements[0].left, 50);
    change_label([](Document&) { canvas_scale_selection(2, {50, 0}); });
    for (const LabelPosition& label : g_open.document.labels) {
        EXPECT_EQ(label.elements[0].top, 80);
        EXPECT_EQ(label.elements[0].box_width, 120);
    }
}

TEST_F(WorkSurfaceTest, OnlyElementsOnAHelpLineAreHeldByIt)
{
    const struct {
        int align;
        int left;
    } cases[] = {{on_help_line | below_help_line, 20}, {below_help_line, 50}};  // what is freed keeps the latter
    for (const auto& row : cases) {
        surface.elements() = {box_at(20, 20)};
        surface.elements()[0].help_line_align = row.align;
        canvas_select({0});
        surface.drag({40, 40}, {70, 40});
        EXPECT_EQ(surface.elements()[0].left, row.left) << row.align;
    }
}

TEST_P(TurnedWorkSurface, WhatStandsOnAHelpLineGrowsAsFarAsTheLabelAboveIt)
{
    HelpLine line;
    help_line_place(line, {.vertical = false, .from_top = 20, .from_left = 5, .length = 40}, g_open.document.format,
                    GetParam());
    g_open.document.help_lines = {line};
    for (const ElementRecord& kind :
         {element_at(ElementKind::text, 30, 30), element_at(ElementKind::picture, 30, 30, 100, 100)}) {
        surface.elements() = {};
        ElementRecord& element = surface.add(kind);
        element.help_line_align = on_help_line | on_help_line_only | free_along_help_line;
        view_align_element_to_help_line(g_open.document, element);
        canvas_select({0});
        const RECT before = surface.box(0);
        surface.drag({before.right, before.bottom}, {before.right + 120, before.bottom + 120});
        EXPECT_GT(height_of(surface.box(0)), height_of(before) + 20);
        EXPECT_NEAR(surface.box(0).bottom, before.bottom, 2);
        EXPECT_GE(surface.box(0).top, -1);
    }
}

TEST_P(TurnedWorkSurface, AFrameStaysOnItsHelpLineWhenACornerIsDragged)
{
    HelpLine line;
    help_line_place(line, {.vertical = false, .from_top = 40, .from_left = 5, .length = 40}, g_open.document.format,
                    GetParam());
    g_open.document.help_lines = {line};
    for (const int down : {30, 70}) {  // there is no room for the latter above the line
        surface.elements() = {};
        ElementRecord drawn = shape_default();
        ShapeCode{form_rectangle, fill_none}.put_into(drawn);
        canvas_set_tool({ToolMode::draw_shape, drawn});
        surface.drag({30, 30}, {70, 130});
        canvas_set_tool(ToolMode::select);
        ElementRecord& frame = surface.elements()[0];
        frame.help_line_align = on_help_line | on_help_line_only | at_line_middle;
        view_align_element_to_help_line(g_open.document, frame);
        canvas_select({0});
        const RECT before = surface.box(0);
        surface.drag({before.right, before.bottom}, {before.right + 20, before.bottom + down});
        const ElementRecord dragged = surface.elements()[0];
        EXPECT_NEAR(height_of(surface.box(0)), std::min<LONG>(height_of(before) + down, before.bottom), 2);
        view_align_all_elements(g_open.document);  // as when the view aids are closed
        EXPECT_EQ(surface.elements()[0], dragged);
    }
}

static void expect_longer_numbers_beside_the_first(WorkSurface& surface)
{
    ElementRecord number = element_at(ElementKind::running_number, 30, 30, 60, 40);
    number.source = number.text = "9";
    number.series_count = 4, number.series_step = 1;
    for (const int type : {sub_kind_number_as_text, int{series_code39}})
        for (const int place : {at_line_start, at_line_middle, at_line_end}) {
            for (LabelPosition& label : g_open.document.labels)
                label.elements = {};
            number.sub_kind = type;
            ElementRecord& first = surface.add(number);
            first.help_line_align = on_help_line | on_help_line_only | place;
            view_align_element_to_help_line(g_open.document, first);
            ser_spread_series(g_open.document, 0);
            const Document spread = g_open.document;
            view_align_all_elements(g_open.document);  // each by its own width
            for (int label = 0; label < 4; ++label) {
                const ElementRecord &aligned = g_open.document.labels[label].elements[0],
                                    &followed = spread.labels[label].elements[0];
                EXPECT_NEAR(followed.left, aligned.left, 2) << type << ' ' << place << ' ' << label;
                EXPECT_NEAR(followed.top, aligned.top, 2) << type << ' ' << place << ' ' << label;
            }
        }
}

TEST_P(TurnedWorkSurface, LongerNumbersStandOnTheirHelpLineAsTheFirstDoes)
{
    HelpLine line;
    help_line_place(line, {.vertical = false, .from_top = 40, .from_left = 5, .length = 45}, g_open.document.format,
                    GetParam());
    g_open.document.help_lines = {line};
    expect_longer_numbers_beside_the_first(surface);
}

TEST_P(TurnedWorkSurface, LongerNumbersStandInTheirStripOfASpineAsTheFirstDoes)
{
    g_open.document.format.code = "bP", g_open.document.guide_variant = 4;
    ASSERT_EQ(view_count_help_lines(g_open.document), 1);
    expect_longer_numbers_beside_the_first(surface);
}

// Some of their lines are drawn beyond the label, to be cut along.
TEST_P(TurnedWorkSurface, TextsAtTheEndsOfASpinesLineLieOnTheLabel)
{
    g_open.document.format.code = "bP", g_open.document.guide_variant = 4;
    surface.add(element_at(ElementKind::text, 60, 40));
    ElementRecord& text = surface.elements()[0];
    std::vector<POINT> places;
    for (const int end : {at_line_start, at_line_end}) {
        text.help_line_align = on_help_line | end;
        view_align_element_to_help_line(g_open.document, text);
        EXPECT_TRUE(geo_lies_on_label(g_open.scene(), text)) << end;
        places.push_back(surface.middle(0));
    }
    const int way = std::abs(places[0].x - places[1].x) + std::abs(places[0].y - places[1].y);
    EXPECT_GT(way, 100) << "from one end to the other";
}

TEST_F(WorkSurfaceTest, GroupIsScaledByItsCorner)
{
    surface.add(box_at(20, 20));
    surface.add(box_at(100, 60));
    geo_group_elements(surface.elements(), Selection{0, 1});
    canvas_select({0, 1});
    surface.drag({161, 101}, {92, 62});  // from 142 x 82 to half of it
    EXPECT_NEAR(surface.box(1).left, 60, 2);
    EXPECT_NEAR(width_of(surface.box(1)), 30, 1);
    EXPECT_NEAR(surface.elements()[1].group_dx, 40, 1);
}

TEST_F(WorkSurfaceTest, SplittingGoesBetweenLetters)  // which are 16 px wide
{
    struct {
        int x;
        const char *first, *second;
    } cases[] = {{42, "ab", "cd"}, {20, "a", "bcd"}, {4, "abcd", ""}, {60, "abcd", ""}, {50, "abc", "d"}};
    for (const auto& row : cases) {
        surface.elements() = {element_at(ElementKind::text, 100, 50)};
        canvas_set_tool(ToolMode::split_text);
        surface.click({100 + row.x, 60});
        EXPECT_EQ(surface.elements()[0].text, row.first) << row.x;
        EXPECT_EQ(surface.elements().size() > 1 ? surface.elements()[1].text : "", row.second) << row.x;
        EXPECT_EQ(g_canvas.tool.mode, ToolMode::select);
    }
    EXPECT_EQ(surface.elements()[1].left, 148);

    const auto settle = [&] {
        view_align_all_elements(g_open.document);
        geo_settle_elements(g_open.document, surface.elements());
    };
    g_open.document.help_lines = {{false, 0, false, 20, 0, 90}};
    for (const bool by_help_line : {false, true}) {
        surface.elements() = {element_at(ElementKind::text, 0, 50)};
        surface.elements()[0].set_state(state_centred, !by_help_line);
        surface.elements()[0].help_line_align = by_help_line ? on_help_line | at_line_middle : 0;
        settle();
        const RECT whole = surface.box(0);
        canvas_set_tool(ToolMode::split_text);
        surface.click({whole.left + 36, (whole.top + whole.bottom) / 2});
        settle();
        ASSERT_EQ(surface.elements().size(), 2u);
        EXPECT_EQ(surface.box(0).left, whole.left);
        EXPECT_EQ(surface.box(1).right, whole.right);
        for (const int part : {0, 1})
            EXPECT_TRUE(geo_may_move(surface.elements(), {.members = {part}}, {1, 0})) << part;
    }
}

TEST_F(WorkSurfaceTest, ElementTurnsTowardsThePointer)
{
    surface.add(element_at(ElementKind::text, 100, 80));
    canvas_select({0});
    canvas_set_tool(ToolMode::rotate_about_centre);
    const POINT middle = surface.middle(0);
    surface.drag({middle.x, middle.y - 40}, {middle.x - 40, middle.y});
    EXPECT_EQ(surface.elements()[0].angle, 90);
    EXPECT_NEAR(surface.middle(0).x, middle.x, 2);
    EXPECT_NEAR(surface.middle(0).y, middle.y, 2);
}

TEST_F(WorkSurfaceTest, PointerMayRestOnAHandleWhoseElementGoes)
{
    surface.add(element_at(ElementKind::text, 100, 120)).angle = 90;
    canvas_select({0});
    surface.send(WM_MOUSEMOVE, geo_get_handles(g_open.scene(), g_open.selection).at(0).at, 0);
    ASSERT_TRUE(g_canvas.handle);
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_DELETE, 0);
    EXPECT_TRUE(surface.elements().empty());
    EXPECT_TRUE(SendMessageA(g_canvas.canvas, WM_SETCURSOR, 0, MAKELPARAM(HTCLIENT, WM_MOUSEMOVE)));
}

TEST_F(WorkSurfaceTest, ImportedSeriesAreApartFromThoseOfTheSheet)
{
    Answers answers;
    ElementRecord number = element_at(ElementKind::running_number, 30, 30, 60, 40);
    number.link_number = 1, number.series_count = 4, number.series_step = 1, number.source = "1";
    for (LabelPosition& label : g_open.document.labels)
        label.elements = {number};
    g_element_clipboard = {{number}, {30, 30, 90, 70}, {}};
    canvas_set_tool(ToolMode::place_import);
    surface.drag({100, 100}, {160, 140});
    ASSERT_EQ(g_open.selection, Selection{1});
    for (const LabelPosition& label : g_open.document.labels) {
        ASSERT_EQ(label.elements.size(), 2u);
        EXPECT_EQ(label.elements[0], number);
        EXPECT_NEAR(label.elements[1].left, 100, 2);
    }
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_DELETE, 0);
    for (const LabelPosition& label : g_open.document.labels)
        EXPECT_EQ(label.elements, Elements{number});

    g_open.document.parts.resize(1);
    g_open.document.current_part = 0;
    canvas_set_tool(ToolMode::place_import);
    surface.drag({100, 100}, {160, 140});
    EXPECT_TRUE(surface.elements().empty()) << "parts of a label do not repeat";
    EXPECT_EQ(answers.told.size(), 2u);
}

TEST_F(WorkSurfaceTest, ImportTakesWhatHasRoom)
{
    Answers answers;
    ElementRecord first = element_at(ElementKind::db_field, 10, 10), second = element_at(ElementKind::db_field, 80, 10);
    first.pair_index = 1, first.partner = 1;
    second.pair_index = 2, second.partner = 0;
    g_element_clipboard = {{first, second}, {10, 10, 150, 40}, {}};
    const size_t capacity = g_open.document.capacity();
    surface.elements().resize(capacity - 1);
    for (const int steps : {1, 1}) {  // the second time there is no room at all
        canvas_set_tool(ToolMode::place_import);
        surface.drag({30, 40}, {190, 160});
        EXPECT_EQ(surface.elements().size(), capacity);
        EXPECT_EQ(surface.elements().back().pair_index, 0) << "its partner is not there";
        EXPECT_EQ(undo_step_count(), steps);
    }
    EXPECT_EQ(answers.last(), ui_string(txt::maximale_anzahl_von_elementen));
}

TEST_F(WorkSurfaceTest, DroppedElementsStandBelowEachOther)
{
    Answers answers;
    const auto text = [](const char* name) {
        ElementRecord element = element_at(ElementKind::text, 0, 0);
        element.text = name;
        return element;
    };
    canvas_begin_drop({text("eins"), text("zwei"), text("drei")});
    surface.move({100, 150});
    surface.release({100, 150});
    ASSERT_EQ(surface.elements().size(), 2u);  // the third has no room
    EXPECT_EQ(surface.box(0).left, 100);
    EXPECT_EQ(surface.box(1).top, surface.box(0).top + 32);
    EXPECT_EQ(undo_step_count(), 1);
    EXPECT_EQ(answers.last(), doc_no_room_for(text("drei")));

    surface.right_click(surface.middle(0));
    EXPECT_EQ(g_open.selection, Selection{0}) << "the dropped ones were not marked";
    surface.right_click(surface.middle(1));
    EXPECT_EQ(g_open.selection, (Selection{0, 1}));

    canvas_begin_drop({text("daneben")});
    surface.release({-10, 20});
    canvas_begin_drop({text("nur angeklickt")});
    surface.release({10, 20});
    EXPECT_EQ(surface.elements().size(), 2u);
}

TEST_F(WorkSurfaceTest, NewFieldsForPhotosDoNotStretchThem)
{
    g_open.document.database.fields = {{"NAME"}, {"BILD"}};
    EXPECT_EQ(canvas_new_db_field("|NAME", 0).box_width, 0);
    const ElementRecord photo = canvas_new_db_field("|BILD", 1);
    EXPECT_GT(photo.box_width, 0);
    EXPECT_TRUE(photo.keeps_proportions());
}

TEST_F(WorkSurfaceTest, ElementsPutDownOneByOneStandInAColumn)
{
    ElementRecord text = element_at(ElementKind::text, 0, 0);
    text.text = "eins";
    for (int i = 0; i < 3; ++i)
        canvas_put_below({text});
    ASSERT_EQ(surface.elements().size(), 3u);
    EXPECT_NEAR(surface.box(0).left, g_open.view.shown_width_px() / 10, 1);
    EXPECT_NEAR(surface.box(0).top, g_open.view.shown_height_px() / 10, 1);
    for (int i = 1; i < 3; ++i) {
        EXPECT_EQ(surface.box(i).left, surface.box(0).left);
        EXPECT_EQ(surface.box(i).top, surface.box(i - 1).top + 32);
    }
}

TEST_F(WorkSurfaceTest, PictureIsCutByABoxOrAnOutline)
{
    surface.add(element_at(ElementKind::picture, 50, 40, 250, 250));  // 80 x 80 px
    surface.add(box_at(60, 50));
    const Document before = g_open.document;
    canvas_set_tool({.mode = ToolMode::crop_picture, .picture = 0});
    surface.drag({200, 20}, {250, 60});  // beside it
    EXPECT_EQ(g_open.document, before);
    EXPECT_EQ(undo_step_count() + redo_step_count(), 0);

    canvas_set_tool({.mode = ToolMode::crop_picture, .picture = 0});
    surface.drag({70, 60}, {110, 100});
    EXPECT_EQ(surface.elements()[0].kind, ElementKind::cut_picture);
    EXPECT_NEAR(surface.box(0).left, 70, 1);
    EXPECT_NEAR(width_of(surface.box(0)), 40, 1);
    undo_step_back();

    canvas_set_tool({.mode = ToolMode::crop_picture, .picture = 0});
    surface.drag({70, 100}, {140, -10});  // a little beside the label
    EXPECT_EQ(surface.elements()[0].kind, ElementKind::cut_picture);
    EXPECT_NEAR(surface.box(0).left, 70, 1);

    canvas_set_tool({.mode = ToolMode::polygon_by_clicks, .picture = 0});
    for (const POINT corner : {POINT{60, 50}, POINT{120, 60}, POINT{90, 110}, POINT{60, 50}})
        surface.click(corner);
    ASSERT_EQ(surface.elements().size(), 2u);
    ASSERT_EQ(surface.elements()[0].kind, ElementKind::polygon_picture) << "still below the box";
    const RECT whole = geo_get_uncut_picture_box(g_open.scene(), surface.elements()[0]);
    EXPECT_EQ(whole.left, 50);  // the picture itself has not moved
    EXPECT_EQ(whole.top, 40);
}

// What users do on a label in one go: all of it can be taken back and done again.
TEST_F(WorkSurfaceTest, EveryGestureIsOneStepBackAndForward)
{
    surface.add(box_at(20, 20));
    std::vector<Document> states;
    const auto keep = [&] {
        canvas_set_tool(ToolMode::select);
        states.push_back(g_open.document);
    };
    keep();
    surface.click({150, 40});
    for (const char character : std::string("Hallo"))
        SendMessageA(g_canvas.canvas, WM_CHAR, static_cast<unsigned char>(character), 0);
    keep();
    surface.right_click(surface.middle(1));
    surface.drag(surface.middle(1), {200, 120});
    keep();
    surface.drag({surface.box(1).right, surface.box(1).bottom}, {330, 190});
    keep();
    canvas_set_tool(ToolMode::rotate_about_centre);
    surface.drag({200, 20}, {20, surface.middle(1).y});
    keep();
    Tool pen = {ToolMode::draw_shape};
    pen.shape.set_pen_width(1);
    canvas_set_tool(pen);
    surface.drag({10, 100}, {90, 150});
    keep();
    canvas_set_tool(ToolMode::polygon_by_clicks);
    for (const POINT corner : {POINT{200, 20}, POINT{280, 20}, POINT{240, 60}, POINT{200, 20}})
        surface.click(corner);
    keep();
    canvas_select({0, 2});
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_RIGHT, 0);
    keep();
    SendMessageA(g_canvas.canvas, WM_KEYDOWN, VK_DELETE, 0);
    keep();

    ASSERT_EQ(undo_step_count(), static_cast<int>(states.size()) - 1);
    for (size_t i = 1; i < states.size(); ++i)
        EXPECT_NE(states[i], states[i - 1]) << i;
    for (int i = static_cast<int>(states.size()) - 2; i >= 0; --i) {
        undo_step_back();
        EXPECT_EQ(g_open.document, states[i]) << i;
    }
    for (size_t i = 1; i < states.size(); ++i) {
        undo_step_forward();
        EXPECT_EQ(g_open.document, states[i]) << i;
    }
}

TEST_F(WorkSurfaceTest, ToolsActOnWhatIsClicked)
{
    Answers answers;
    surface.add(element_at(ElementKind::picture, 20, 20, 125, 125));
    surface.add(element_at(ElementKind::picture, 120, 60, 250, 200));
    canvas_select({0});
    canvas_set_tool(ToolMode::pick_same_size);
    surface.click(surface.middle(1));
    EXPECT_NEAR(width_of(surface.box(0)), 80, 1);
    EXPECT_NEAR(height_of(surface.box(0)), 64, 1);
    EXPECT_EQ(surface.box(0).left, 20);

    geo_group_elements(surface.elements(), Selection{0, 1});
    surface.elements()[0].set_state(state_locked, true);
    for (const bool locked : {false, true}) {
        if (locked)
            surface.elements()[0].angle = 90;  // only then can it be locked here
        canvas_set_tool(ToolMode::toggle_lock);
        surface.click(surface.middle(0));
        EXPECT_EQ(surface.elements()[0].has_state(state_locked), locked);
        EXPECT_EQ(surface.elements()[1].has_state(state_locked), locked);
    }
    EXPECT_TRUE(answers.told.empty());
    canvas_set_tool(ToolMode::toggle_lock);
    surface.click({300, 10});
    EXPECT_EQ(answers.last(), ui_string(txt::bitte_waehlen_sie_ein_markiertes));
}

TEST_F(WorkSurfaceTest, DoubleClickEditsWhatIsThere)
{
    static int command;
    static std::string text;  // while the command runs
    const HWND before = std::exchange(
        g_hwnd_main, CreateWindowExA(0, "STATIC", "", 0, 0, 0, 0, 0, HWND_MESSAGE, nullptr, nullptr, nullptr));
    const WNDPROC procedure = [](HWND window, UINT message, WPARAM wparam, LPARAM lparam) CALLBACK -> LRESULT {
        if (message != WM_COMMAND)
            return DefWindowProcA(window, message, wparam, lparam);
        command = static_cast<int>(wparam);
        text = g_open.selection.empty() ? "" : g_open.document.elements()[g_open.selection[0]].text;
        return 0;
    };
    SetWindowLongPtrA(g_hwnd_main, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(procedure));
    const auto double_click = [&](POINT at) {
        command = 0;
        surface.click(at);
        surface.send(WM_LBUTTONDBLCLK, at, MK_LBUTTON);
        surface.release(at);
        return command;
    };
    surface.add(element_at(ElementKind::text, 20, 20));
    surface.add(element_at(ElementKind::picture, 120, 60, 250, 200));
    EXPECT_EQ(double_click(surface.middle(0)), 251);
    EXPECT_EQ(text, "abcd");
    EXPECT_EQ(double_click(surface.middle(1)), 341);
    EXPECT_EQ(double_click({30, 150}), 251);  // a new text
    EXPECT_EQ(undo_step_count(), 0) << "nothing was entered";
    SendMessageA(g_canvas.canvas, WM_CHAR, 'X', 1);
    EXPECT_EQ(surface.elements().at(2).text, "X") << "typing goes on there";
    DestroyWindow(std::exchange(g_hwnd_main, before));
}

TEST_F(WorkSurfaceTest, OutlinesLeaveNoTrails)
{
    for (int i = 0; i < 20; ++i)
        surface.add(box_at(10 + i % 5 * 70, 10 + i / 5 * 50));
    canvas_select({0});
    const WindowPicture before(g_canvas.canvas);
    surface.hold(surface.middle(0));
    for (int i = 0; i < 20; ++i)
        surface.move({50 + 10 * i, 40 + 7 * i});
    EXPECT_NE(WindowPicture(g_canvas.canvas).colours, before.colours);
    ReleaseCapture();
    EXPECT_EQ(WindowPicture(g_canvas.canvas).colours, before.colours);
}

TEST(Handles, EdgesOfAPicture)
{
    SampleLabel label;
    label.document.elements() = {element_at(ElementKind::picture, 100, 50, 250, 125)};  // 80 x 40 px
    struct {
        POINT at;
        int side_x, side_y;  // 0, 0 = none
    } cases[] = {{{179, 85}, 1, 1},  {{179, 75}, 1, 0},  {{179, 51}, 1, -1},  {{186, 70}, 0, 0},
                 {{140, 92}, 0, 1},  {{105, 89}, -1, 1}, {{101, 52}, -1, -1}, {{99, 70}, -1, 0},
                 {{140, 48}, 0, -1}, {{140, 70}, 0, 0},  {{184, 94}, 1, 1}};
    for (const auto& row : cases) {
        const auto handle = canvas_find_handle(label.scene(), Selection{0}, false, row.at);
        EXPECT_EQ(handle ? handle->side_x : 0, row.side_x) << row.at.x << "," << row.at.y;
        EXPECT_EQ(handle ? handle->side_y : 0, row.side_y) << row.at.x << "," << row.at.y;
    }
}

TEST(DoubleClick, OpensWhatSuitsTheElement)
{
    struct {
        ElementKind kind;
        const char* text;
        int sub_kind, ref_a, command;
    } cases[] = {{ElementKind::text, "a", 0, 0, 251},
                 {ElementKind::text, "a", 0, 15, 40008},
                 {ElementKind::barcode, "EAN 13", 0, 0, 1410},
                 {ElementKind::barcode, "CODE 2/5 i", 0, 0, 1460},
                 {ElementKind::picture, "", 0, 0, 341},
                 {ElementKind::cut_picture, "", 0, 0, 341},
                 {ElementKind::running_number, "1", 600, 0, 960},
                 {ElementKind::running_number, "1", 0, 0, 407},
                 {ElementKind::edit_box, "", 0, 0, 0}};
    for (const auto& row : cases) {
        ElementRecord element;
        element.kind = row.kind, element.text = row.text;
        element.sub_kind = row.sub_kind, element.ref_a = row.ref_a;
        EXPECT_EQ(canvas_edit_command(element), row.command) << row.text;
    }
}
