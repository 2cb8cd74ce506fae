// What commands do on a work surface that is turned: the same as on a label that lies as it is seen.
#include <functional>

#include "../geometry/small_picture.h"
#include "app/commands.h"
#include "canvas/text_place.h"
#include "canvas/view_aids.h"
#include "doc/help_lines.h"
#include "geometry/orientation.h"
#include "geometry/quarter_turn.h"
#include "main_window.h"
#include "picture/shapes.h"
#include "render/label_painter.h"
#include "support/measure.h"
#include "ui/command_numbers.h"

using Steps = std::vector<UiScript::Step>;

static HWND page_with(HWND dialog, int control)
{
    for (HWND page = nullptr; (page = FindWindowExA(dialog, page, "#32770", nullptr));)
        if (IsWindowVisible(page) && GetDlgItem(page, control))
            return page;
    return dialog;
}

// Clicks each of the controls, then the OK button.
static Steps choosing(const std::vector<int>& controls)
{
    return {[=](HWND dialog) {
        for (const int control : controls) {
            HWND page = page_with(dialog, control);
            SendMessageA(page, WM_COMMAND, MAKEWPARAM(control, BN_CLICKED),
                         reinterpret_cast<LPARAM>(GetDlgItem(page, control)));
        }
        return press(dialog, IDOK), true;
    }};
}

static Steps with_gradient(Steps steps)
{
    steps.front() = [then = steps.front()](HWND dialog) {
        constexpr int id_gradient = 444;
        CheckDlgButton(page_with(dialog, id_gradient), id_gradient, BST_CHECKED);
        return then(dialog);
    };
    return steps;
}

static Steps typing(const std::vector<std::pair<int, const char*>>& entries)
{
    return {[=](HWND dialog) {
        for (const auto& [field, text] : entries)
            SetDlgItemTextA(dialog, field, text);
        return press(dialog, IDOK), true;
    }};
}

class TurnedSurface : public MainWindow {
protected:
    enum { words, bent, line, ellipse, box, polygon, picture };

    static ElementRecord drawn(int form, int fill, LabelPoint from, LabelPoint to)
    {
        ElementRecord shape;
        shape.kind = ElementKind::shape;
        ShapeCode{form, fill}.put_into(shape);
        shape.weight = 3;
        shape.color = RGB(255, 240, 0), shape.gradient_color = RGB(0, 0, 120);
        shape.set_ends(from, to);
        shape_update_line_bounds(shape);
        return shape;
    }

    static void contents()
    {
        Elements& elements = g_open.document.elements();
        add_text("Honig vom Hof", 30).top = 20;
        ElementRecord& arc = add_text("Honig vom Hof", 190);
        arc.top = 60, arc.arc_amount = 1, arc.arc_radius = arc.arc_extra = 30;
        elements.push_back(drawn(form_line, fill_none, {20, 150}, {170, 130}));
        elements.push_back(drawn(form_ellipse, fill_none, {60, 60}, {130, 120}));
        elements.push_back(drawn(form_rectangle, fill_gradient, {190, 130}, {300, 180}));
        ElementRecord polygon = drawn(form_freehand, fill_gradient, {}, {});
        polygon.kind = ElementKind::polygon;
        polygon.left = 20, polygon.top = 60;
        polygon.points.set({{0, 40}, {20, 0}, {40, 40}, {0, 40}});
        polygon.box_width = polygon.box_height = 40;
        elements.push_back(polygon);
        DibDraft draft(40, 20, 24);  // darker towards the right
        for (int y = 0; y < 20; ++y)
            for (int x = 0; x < 40; ++x)
                draft.set(x, y, x > 25 ? 0x303030 : 0xE0E000);
        ElementRecord photo;
        photo.kind = ElementKind::picture;
        photo.left = 30, photo.top = 160;
        photo.bitmap = draft.finish();
        photo.color = 24, photo.size_kept = 1;
        photo.box_width = photo.pic_width = 160, photo.box_height = photo.pic_height = 80;
        elements.push_back(photo);
    }

    static SmallPicture seen()
    {
        const View view = geo_unit_view(g_open.document, g_open.view.orientation);
        return SmallPicture::paint(view.shown_width_px(), view.shown_height_px(), [&](HDC dc) {
            draw_label(dc, {g_open.document, view});
        });
    }

    // Turns the work surface one way and what lies on it the other, so that the user sees no difference.
    static void turn(int orientation)
    {
        Document& document = g_open.document;
        const auto way = orientation == 270 ? QuarterTurn::clockwise : QuarterTurn::counter_clockwise;
        for (int turns = orientation == 180 ? 2 : orientation != 0; turns > 0; --turns) {
            geo_reorient_all_labels(document, way);
            std::swap(document.format.label_width, document.format.label_height);
        }
        document.orientation = g_open.view.orientation = orientation;
        geo_apply_label_size(document, g_open.view);
    }
};

TEST_F(TurnedSurface, CommandsDoWhatIsSeen)
{
    const struct {
        const char* name;
        Selection selected;
        int command;
        Steps user;
        int then = 0;  // a second command that shows what the first did
    } cases[] = {
        {"arc", {words}, 12346, choosing({101, 223})},
        {"arc begins elsewhere", {bent}, 12346, choosing({221})},
        {"text on a line", {words, line}, 229, {}},
        {"text on an ellipse", {words, ellipse}, 229, {}},
        {"text on a freehand line", {words, polygon}, 229, {}},
        {"text shape", {words}, 246, choosing({305})},
        {"text shape of an arc", {bent}, 246, choosing({301})},
        {"gradient upwards", {box}, 385, choosing({504})},
        {"gradient of a polygon to the left", {polygon}, 385, choosing({503})},
        {"background", {}, 1200, with_gradient(choosing({501}))},
        {"mirror", {words, line, box, polygon, picture}, 590, {}},
        {"mirror the work surface", {}, 710, {}},
        {"work area", {words}, 235, typing({{200, "150"}, {201, "60"}, {202, "100"}, {203, "20"}}), 720},
        {"enlarged work surface", {}, 211, typing({{100, "40"}, {101, "10"}})},
        {"place", {picture}, 325, typing({{202, "120"}, {203, "10"}})},
        {"size", {box}, 325, typing({{200, "60"}, {201, "20"}})},
    };
    measure_unit = MeasureUnit::pixel;
    contents();
    g_open.document.set_work_area({0, 0, 0, 320, 200});
    g_open.document.work_area_count = 1;
    g_open.document.background.second_color = RGB(0, 0, 0);  // of its gradient
    const Document before = g_open.document;
    for (const auto& c : cases) {
        std::optional<SmallPicture> expected;
        for (const int orientation : {0, 90, 180, 270}) {
            g_open.document = before;
            if (c.command == 710)  // mirrored letters of arcs are drawn a little elsewhere in each direction
                g_open.document.elements().erase(g_open.document.elements().begin() + bent);
            turn(orientation);
            const SmallPicture untouched = seen();
            g_open.selection = c.selected;
            {
                const UiScript user(c.user);
                app_run_command(c.command);
                EXPECT_TRUE(user.finished()) << c.name;
            }
            if (c.then != 0)
                app_run_command(c.then);
            const SmallPicture after = seen();
            if (!expected)
                expected = after;
            EXPECT_GT(after.difference(untouched), 60) << c.name << " changes nothing at " << orientation;
            EXPECT_LE(after.difference(*expected), 75) << c.name << " at " << orientation;
        }
    }
    measure_unit = MeasureUnit::mm;
}

// Turned on and on, and when lines are added meanwhile
TEST_F(TurnedSurface, TextsStayWhereTheyStandOnTheirLines)
{
    const auto add_line = [] {
        constexpr int id_add = 600;
        const UiScript user(
            {[](HWND sheet) { return press(shown_page(sheet), id_add), true; }, press_button(IDCANCEL)});
        app_run_command(command_edit_help_lines);
        EXPECT_TRUE(user.finished());
    };
    Document& document = g_open.document;
    for (const int orientation : {0, 90, 180, 270}) {
        document.elements().clear();
        document.help_lines = {{.vertical = orientation % 180 != 0, .position = 20, .start = 20, .length = 30}};
        for (const int place : {at_line_start, at_line_middle, at_line_end, free_along_help_line})
            for (const int side : {0, int{below_help_line}}) {
                ElementRecord& text = add_text("Wein", 90);
                text.top = 90, text.angle = static_cast<int16_t>(orientation);
                text.help_line_align = static_cast<int16_t>(on_help_line | on_help_line_only | place | side);
                view_align_element_to_help_line(document, text);
            }
        const Elements before = document.elements();
        for (int turns = 1; turns <= 4; ++turns) {
            app_run_command(command_surface_clockwise);
            add_line();
            for (size_t i = 0; i < before.size(); ++i) {
                const ElementRecord& text = document.elements()[i];
                EXPECT_NEAR(text.left, before[i].left, 2) << orientation << ", " << turns << ", " << i;
                EXPECT_NEAR(text.top, before[i].top, 2) << orientation << ", " << turns << ", " << i;
                EXPECT_EQ(help_line_growth_before(document, text), i < 2 ? 0 : i < 4 ? 0.5 : i < 6 ? 1 : 0);
            }
        }
        EXPECT_EQ(document.elements()[1].help_line_align, before[1].help_line_align);
        app_run_command(command_surface_clockwise);
    }
}

// Letters that lie on their side are no use on a place that was chosen before.
TEST_F(TurnedSurface, WhatIsWrittenAfterATurnIsReadLikeWhatIsWrittenElsewhere)
{
    const auto click = [](LPARAM place) {
        SendMessageA(g_canvas.canvas, WM_LBUTTONDOWN, MK_LBUTTON, place);
        SendMessageA(g_canvas.canvas, WM_LBUTTONUP, 0, place);
    };
    const auto write = [](char letter) { SendMessageA(g_canvas.canvas, WM_CHAR, letter, 1); };
    for (const bool is_taken_back : {false, true}) {
        if (is_taken_back)
            app_run_command(command_surface_clockwise);
        click(MAKELPARAM(40, 40));
        if (is_taken_back)
            write('x'), app_run_command(command_undo), app_run_command(command_undo);
        else
            app_run_command(command_surface_clockwise);
        write('G');
        click(MAKELPARAM(60, 150));
        write('H');
        Elements& elements = g_open.document.elements();
        ASSERT_EQ(elements.size(), 2u);
        EXPECT_EQ(elements[0].angle, elements[1].angle) << is_taken_back;
        canvas_end_typing();
        elements.clear();
    }
}
