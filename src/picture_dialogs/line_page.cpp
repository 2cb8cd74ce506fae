#include <windows.h>
#include <commctrl.h>

#include <algorithm>
#include <utility>

#include "geometry/quarter_turn.h"
#include "picture_dialogs/line_sheet_pages.h"
#include "picture_dialogs/shape_style.h"
#include "strings_main.h"
#include "ui/controls/picture.h"
#include "ui/dialog_parts.h"
#include "ui/number_fields.h"
#include "ui/property_sheet.h"

constexpr int most_corner_mm = 99;

struct FormBox {
    int control;
    ShapeForm form;
    int command;  // that chooses it
};
constexpr FormBox form_boxes[] = {{id_freehand, form_freehand, 432},
                                  {id_form_line, form_line, 385},
                                  {id_form_ellipse, form_ellipse, 645},
                                  {id_form_rectangle, form_rectangle, 435},
                                  {id_form_rounded_rectangle, form_rounded_rectangle, 444},
                                  {id_form_circle, form_circle, 433},
                                  {id_form_square, form_square, 646}};

std::optional<ShapeForm> form_of_command(int command)
{
    const auto box = std::ranges::find(form_boxes, command, &FormBox::command);
    return box == std::end(form_boxes) ? std::nullopt : std::optional(box->form);
}

static void set_form(ElementRecord& shape, ShapeForm form, int corner_mm)
{
    const ShapeCode before = ShapeCode::of(shape);
    ShapeCode{form, form == form_line ? fill_none : before.fill}.put_into(shape);
    if (form != before.form)  // the field holds a corner or a lock
        shape.set_corner_mm(form == form_rounded_rectangle ? corner_mm : 0);
}

static void draw_form_next(LineSheet& sheet)
{
    if (sheet.has_selection)
        return;
    const bool is_freehand = sheet.form == form_freehand;
    g_next_shape.kind = is_freehand ? ElementKind::polygon : ElementKind::shape;
    g_next_shape.set_shape_preset(0);
    g_next_shape.style_flags = 0;
    set_form(g_next_shape, sheet.form, sheet.corner_mm);
    sheet.tool = is_freehand ? ToolMode::freehand : ToolMode::draw_shape;
}

// That a line was drawn to stay horizontal (1) or vertical (2)
static int lock_of(const ElementRecord& shape)
{
    return ShapeCode::of(shape).form == form_line ? shape.kept_direction() : 0;
}

static int lock_by(int control) { return control == id_line_horizontal ? 1 : control == id_line_vertical ? 2 : 0; }

// Lines that are drawn already do not straighten: they can only be freed.
static void offer_locks(HWND page)
{
    const bool has_selection = dialog_record<LineSheet>(page).has_selection;
    for (const int control : {id_line_free, id_line_horizontal, id_line_vertical})
        ui_show(page, control, !has_selection || std::ranges::any_of(shape_targets(), [=](const ElementRecord* target) {
                    const int lock = lock_of(shape_as_seen(*target));
                    return control == id_line_free ? lock != 0 : lock == lock_by(control);
                }));
}

// The Tab key passes by a group of which none is chosen.
static void let_tab_reach(HWND page, int control)
{
    HWND window = GetDlgItem(page, control);
    SetWindowLongPtrA(window, GWL_STYLE, GetWindowLongPtrA(window, GWL_STYLE) | WS_TABSTOP);
}

static void show_forms(HWND page)
{
    const bool only_shapes = shape_common([](const ElementRecord& e) { return e.kind; }) == ElementKind::shape;
    const bool has_selection = dialog_record<LineSheet>(page).has_selection;
    const auto form = shape_common([](const ElementRecord& e) { return ShapeCode::of(e).form; });
    for (const FormBox& box : form_boxes) {
        ui_set_checked(page, box.control, form == box.form);
        ui_enable(page, box.control, !has_selection || (only_shapes && box.form != form_freehand));
        if (!form)
            let_tab_reach(page, box.control);
    }
    ui_enable(page, id_corner, form == form_rounded_rectangle);
    const auto lock = shape_common(lock_of);
    for (const int control : {id_line_free, id_line_horizontal, id_line_vertical}) {
        ui_set_checked(page, control, form == form_line && lock == lock_by(control));
        ui_enable(page, control, form == form_line);
        if (!lock)
            let_tab_reach(page, control);
    }
    shape_show_style(page);
}

static void choose_form(HWND page, ShapeForm form)
{
    LineSheet& sheet = dialog_record<LineSheet>(page);
    sheet.form = form;
    if (!sheet.has_selection)
        draw_form_next(sheet);
    change_shapes([&](ElementRecord& target) {
        set_form(target, form, sheet.corner_mm);
        geo_make_ends_square(target);
    });
}

// Left empty while the rounded rectangles differ; what is shown becomes theirs.
static void show_corner(HWND page)
{
    LineSheet& sheet = dialog_record<LineSheet>(page);
    std::vector<int> corners;
    for (const ElementRecord* target : shape_targets())
        if (ShapeCode::of(*target).form == form_rounded_rectangle)
            corners.push_back(target->corner_mm());
    if (!corners.empty())
        sheet.corner_mm = corners[0];
    if (std::ranges::all_of(corners, [&](int corner) { return corner == sheet.corner_mm; }))
        SetDlgItemInt(page, id_corner, sheet.corner_mm, FALSE);
}

static bool has_corner(HWND page)
{
    return IsWindowEnabled(GetDlgItem(page, id_corner)) && !ui_get_text(page, id_corner).empty();
}

static void read_corner(HWND page)
{
    LineSheet& sheet = dialog_record<LineSheet>(page);
    const std::optional<int> typed = ui_typed_number(page, id_corner);
    if (!typed && has_corner(page))  // refused when the user leaves the page
        return;
    sheet.corner_mm = typed.value_or(0);
    change_shapes([&](ElementRecord& target) {
        if (ShapeCode::of(target).form == form_rounded_rectangle)
            target.set_corner_mm(sheet.corner_mm);
    });
}

static void lock_direction(HWND page, int control)
{
    change_shapes([=](ElementRecord& target) { target.set_kept_direction(lock_by(control)); });
}

constexpr DialogLook line_look = {.position_key = "LinieDialog",
                                  .banner = txt::linie_32815,
                                  .help_page = "Linie.htm",
                                  .movie = "IM040301.SCM",
                                  .controls = shape_style_controls};

static void line_command(HWND page, int control, int notice)
{
    if (shape_change_style(page, control, notice))
        return show_forms(page);
    if (control == id_corner && notice == EN_CHANGE)
        return read_corner(page);
    if (notice != BN_CLICKED)
        return;
    for (const FormBox& box : form_boxes)
        if (box.control == control)
            choose_form(page, box.form);
    if (control == id_line_free || control == id_line_horizontal || control == id_line_vertical)
        lock_direction(page, control);
    show_forms(page);
}

INT_PTR CALLBACK LinePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_DRAWITEM && shape_draw_style_item(*reinterpret_cast<DRAWITEMSTRUCT*>(lparam)))
        return TRUE;
    if (const auto result = dialog_look(page, line_look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        shape_set_up_style(page);
        ui_attach_numeric_edit(page, id_corner, {.most_characters = 3});
        show_corner(page);
        offer_locks(page);
        return TRUE;
    case WM_NOTIFY: {
        const auto& notice = *reinterpret_cast<NMHDR*>(lparam);
        if (notice.code == PSN_KILLACTIVE)
            return sheet_answer(page, notice, !has_corner(page) || ui_read_number(page, id_corner, 0, most_corner_mm));
        if (notice.code == PSN_SETACTIVE) {
            draw_form_next(dialog_record<LineSheet>(page));
            show_forms(page);
        }
        return FALSE;
    }
    case WM_COMMAND:
        return line_command(page, LOWORD(wparam), HIWORD(wparam)), TRUE;
    }
    return FALSE;
}
