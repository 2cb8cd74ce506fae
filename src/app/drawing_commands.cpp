#include "app/drawing_commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/paste.h"
#include "canvas/canvas_state.h"
#include "canvas/element_commands.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "picture/cutouts.h"
#include "picture/shapes.h"
#include "picture_dialogs/line_sheet.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

static void go_on_with(Tool tool)
{
    canvas_set_tool(std::move(tool));
    app_finish_command();
}

void app_show_line_sheet(int command)
{
    static constexpr Needed shapes_or_new = {0, 0, INT_MAX, has_trait<trait_drawn>, true, true};
    app_has_selected(&shapes_or_new);  // nothing else stays selected
    if (!app_can_insert())
        return;
    const CommandDialog dialog;
    shape_show_line_sheet(g_hwnd_main, command);
}

void app_choose_look(CommandDialog::Work work, void (*show_dialog)())
{
    Tool tool = g_canvas.tool;
    {
        const CommandDialog dialog(work);
        show_dialog();
    }
    if (!tool.shape.is_drawn())
        return;
    tool.shape = g_next_shape;
    go_on_with(std::move(tool));
}

void app_change_line_width(int)
{
    app_choose_look(CommandDialog::stays, [] { shape_show_line_width_dialog(g_hwnd_main); });
}

// With the pen and the colours of the last shape
static ElementRecord next_of_form(ShapeForm form)
{
    const bool is_filled = form != form_line && form != form_freehand;
    const int fill = is_filled ? ShapeCode::of(g_next_shape).fill : fill_none;
    g_next_shape.kind = form == form_freehand ? ElementKind::polygon : ElementKind::shape;
    g_next_shape.set_shape_preset(0);
    g_next_shape.set_corner_mm(0);
    g_next_shape.style_flags = 0;
    ShapeCode{form, fill}.put_into(g_next_shape);
    return g_next_shape;
}

void app_draw_form(int command)
{
    if (!doc_has_room_for())
        return;
    const ShapeForm form = command == command_draw_line        ? form_line
                           : command == command_draw_ellipse   ? form_ellipse
                           : command == command_draw_rectangle ? form_rectangle
                                                               : form_freehand;
    canvas_select({});
    go_on_with({form == form_freehand ? ToolMode::freehand : ToolMode::draw_shape, next_of_form(form)});
}

void app_frame_work_area(int)
{
    if (g_open.document.work_area_count >= max_work_areas) {
        ui_error(g_canvas.canvas, txt::maximale_anzahl_von_elementen);
        return;
    }
    canvas_select({});
    go_on_with({ToolMode::frame_work_area});
}

static void refuse_to_cut(const ElementRecord& picture)
{
    app_refuse(shape_has_parts(picture) ? txt::gedrehtes_bild_laesst_sich_nicht_zuschneiden
                                        : txt::diese_funktion_wird_fuer_dieses_32508);
}

static void begin_outline(int picture)
{
    ElementRecord& element = g_open.document.elements()[picture];
    if (!shape_can_be_cut_out(element))
        return refuse_to_cut(element);
    if (element.kind == ElementKind::polygon_picture)
        change_label([&](Document&) { element = shape_uncut_picture(element); });
    canvas_select({});
    go_on_with({ToolMode::polygon_by_clicks, next_of_form(form_freehand), picture});
}

static void cut_out_along(int outline, int picture)
{
    Elements& elements = g_open.document.elements();
    ElementRecord cut = elements[picture];
    const bool was_cut = elements[outline].kind == ElementKind::polygon
                             ? shape_cut_out_picture(cut, elements[outline])
                             : shape_crop_picture(g_open.view, cut, elements[outline]);
    if (!was_cut)
        return app_tell_unsuitable();
    LabelChange change;
    change_label([&](Document&) { elements[picture] = std::move(cut); });  // beside a series it is cut on all labels
    doc_remove_element(elements, outline);
    change.keep();
    canvas_select({});
}

void app_cut_out_picture(int)
{
    const Elements& elements = g_open.document.elements();
    const Selection& selection = g_open.selection;
    const auto index_of = [&](auto is_meant) {
        const auto found = std::ranges::find_if(selection, [&](int index) { return is_meant(elements[index]); });
        return found == selection.end() ? -1 : *found;
    };
    const int picture = index_of([](const ElementRecord& element) { return element.has_picture(); });
    if (selection.size() == 1) {
        if (picture >= 0)
            return begin_outline(picture);
        ui_message(g_canvas.canvas, txt::bitte_markieren_sie_ein_bild_welches, txt::freistellen);
        return;
    }
    const int outline = index_of([](const ElementRecord& element) { return element.is_drawn(); });
    if (selection.size() != 2 || picture < 0 || outline < 0) {
        ui_message(g_canvas.canvas, txt::bitte_markieren_sie_ein_bild_und_eine, txt::freistellen);
        return;
    }
    if (!shape_can_be_cropped(g_open.view, elements[picture]))
        return refuse_to_cut(elements[picture]);
    cut_out_along(outline, picture);
}

bool app_can_be_cropped(const ElementRecord& element)
{
    return (element.is_picture() || element.kind == ElementKind::cut_picture) && shape_has_parts(element);
}

void app_crop_picture(int)
{
    const int picture = g_open.selection[0];
    if (const ElementRecord& element = g_open.document.elements()[picture]; !shape_can_be_cropped(g_open.view, element))
        return refuse_to_cut(element);
    canvas_select({});
    go_on_with({.mode = ToolMode::crop_picture, .picture = picture});
}

void app_split_text(int)
{
    if (!g_open.document.elements().empty() && !canvas_split_editbox_texts())
        canvas_set_tool(ToolMode::split_text);
    app_finish_command();
}

void app_make_same_size(int command)
{
    const Elements& elements = g_open.document.elements();
    const auto has_own_size = [&](int index) { return elements[index].has_trait(trait_gives_size); };
    const auto candidates = std::ranges::count_if(g_open.selection, has_own_size);
    if (candidates > 1)
        return app_tell_unsuitable();
    const SameSize in = command == command_same_height  ? SameSize::height
                        : command == command_same_width ? SameSize::width
                                                        : SameSize::both;
    if (candidates == 1) {
        canvas_make_same_size(*std::ranges::find_if(g_open.selection, has_own_size), in);
        return app_finish_command();
    }
    canvas_set_tool({.mode = ToolMode::pick_same_size, .same_size = in});
    ui_message(g_canvas.canvas, txt::bitte_waehlen_sie_das_element_mit_der, txt::grafik_2960);
    SetFocus(g_canvas.canvas);
}

bool app_turns_about_far_corner(const ElementRecord& element)
{
    const bool is_straight_text =
        element.is_plain_text() && element.kind != ElementKind::running_number && element.arc_amount == 0;
    return is_straight_text || element.kind == ElementKind::db_field;
}
bool app_turns_about_centre(const ElementRecord& element)
{
    return app_turns_about_far_corner(element) || element.has_picture();
}
bool app_turns_about_corner(const ElementRecord& element)
{
    return app_turns_about_centre(element) || element.kind == ElementKind::text_shape;
}

void app_rotate_freely(int command)
{
    go_on_with({command == command_turn_about_centre       ? ToolMode::rotate_about_centre
                : command == command_turn_about_far_corner ? ToolMode::rotate_about_far_corner
                                                           : ToolMode::rotate_about_corner});
}

void app_paste(int command)
{
    app_paste_clipboard(g_canvas.canvas, command == command_paste_text      ? Paste::text
                                         : command == command_paste_picture ? Paste::picture
                                                                            : Paste::all);
    app_finish_command();
}
