#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/picture_editing.h"
#include "app/tool_windows.h"
#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "picture/cutouts.h"
#include "picture/picture_element.h"
#include "picture/shapes.h"
#include "picture_dialogs/line_sheet.h"
#include "picture_dialogs/transparency_dialog.h"
#include "strings_main.h"
#include "support/message.h"
#include "text_dialogs/selection_color.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

// Lines, shapes and their colours, and what is changed in a picture

static void go_on_with(Tool tool)
{
    canvas_set_tool(std::move(tool));
    app_finish_command();
}

static void show_line_sheet(int command)
{
    static constexpr Needed shapes_or_new = {0, 0, INT_MAX, has_trait<trait_drawn>, true, true};
    app_has_selected(&shapes_or_new);    // nothing else stays selected
    if (g_canvas.tool.shape.is_drawn())  // who is drawing chooses what comes next
        canvas_select({});
    if (!app_can_insert())
        return;
    const CommandDialog dialog;
    shape_show_line_sheet(g_hwnd_main, command);
}

// Who inserts a circle or a star gets one more; a double click changes the one that is there.
static void show_sheet_for_new(int command)
{
    canvas_select({});
    show_line_sheet(command);
}

static void choose_look(CommandDialog::Work work, void (*show_dialog)())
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

static void change_line_width(int)
{
    choose_look(CommandDialog::stays, [] { shape_show_line_width_dialog(g_hwnd_main); });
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

static void draw_form(int command)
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

static void cut_out_picture(int)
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

static bool can_be_cropped(const ElementRecord& element)
{
    return (element.is_picture() || element.kind == ElementKind::cut_picture) && shape_has_parts(element);
}

static void crop_picture(int)
{
    const int picture = g_open.selection[0];
    if (const ElementRecord& element = g_open.document.elements()[picture]; !shape_can_be_cropped(g_open.view, element))
        return refuse_to_cut(element);
    canvas_select({});
    go_on_with({.mode = ToolMode::crop_picture, .picture = picture});
}

// Texts have colours, too: only who draws needs the tools for it.
static void change_color(int)
{
    const auto is_drawn = [](int index) { return g_open.document.elements()[index].is_drawn(); };
    const bool draws = g_canvas.tool.shape.is_drawn() || std::ranges::any_of(g_open.selection, is_drawn);
    choose_look(CommandDialog::typing, color_change_selected);
    if (draws)
        tb_open_tool_window(command_lines);
}

static constexpr Needed colored_elements = {0, 0, INT_MAX, color_can_be_changed},
                        lines_if_any = {0, 0, INT_MAX, has_trait<trait_drawn>, true},
                        pictures = {txt::bitte_markieren_sie_ein_element, 1, INT_MAX, pic_is_image, true},
                        edited_picture = {txt::bitte_markieren_sie_ein_element, 1, 1, app_can_be_edited},
                        cropped_picture = {txt::bitte_markieren_sie_mindestens_ein_32936, 1, 1, can_be_cropped};

static constexpr Command commands[] = {
    {command_lines, "Linie.htm", "IM040301.SCM", show_line_sheet},
    {command_lines_of_tool_window, "Linie.htm", "IM040301.SCM", show_line_sheet},
    {command_polygon, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_draw_freehand, "Grafik_Freihand_zeichnen.htm", "IM040302.SCM", draw_form},
    {command_draw_line, "Linie.htm", "IM040301.SCM", draw_form},
    {command_draw_ellipse, "Kreis.htm", "IM040301.SCM", draw_form},
    {command_draw_rectangle, "Rechteck.htm", "IM040301.SCM", draw_form},
    {command_circle, "Linie.htm", "IM040301.SCM", show_sheet_for_new},
    {command_rectangle, "Linie.htm", "IM040301.SCM", show_sheet_for_new},
    {command_rounded_rectangle, "Linie.htm", "IM040301.SCM", show_sheet_for_new},
    {command_ellipse, "Linie.htm", "IM040301.SCM", show_sheet_for_new},
    {command_square, "Linie.htm", "IM040301.SCM", show_sheet_for_new},
    {command_triangle, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_quadrangle, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_hexagon, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_arrow_left, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_arrow_right, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_arrow_down, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_arrow_up, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_star_4, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_star_5, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_star_6, "Polygone.htm", "IM040303.SCM", show_sheet_for_new},
    {command_color, "Farbe_ändern.htm", "IM0601.SCM", change_color, &colored_elements},
    {command_line_width, "Linienstärke.htm", "IT0302.SCM", change_line_width, &lines_if_any},
    {command_change_picture, "Die_Grafikbearbeitung.htm", "IM060801.SCM", app_edit_picture, &edited_picture},
    {command_cut_out_picture, "Grafik_freistellen.htm", "IM060802.SCM", cut_out_picture},
    {command_crop_picture, "VariableBild_Beschneiden.htm", "IM0611.SCM", crop_picture, &cropped_picture},
    {command_transparent_color, "Grafik_Farbe_transparent_schalten.htm", "IM060803.SCM",
     opens<pic_show_transparent_dialog>, &pictures},
};
const std::span<const Command> object_commands = commands;
