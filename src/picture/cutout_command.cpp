#include "picture/cutout_command.h"

#include <algorithm>

#include "canvas/drawing.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "doc/linked_elements.h"
#include "doc/open_document.h"
#include "doc/undo.h"
#include "picture/cutouts.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/main_window.h"

static void draw_outline_for(int picture)
{
    g_next_shape.kind = ElementKind::polygon;
    g_next_shape.sub_kind = 0;
    canvas_set_tool(ToolMode::polygon_by_clicks);
    g_cutout_picture = picture;
}

static void cut_alone(int index)
{
    ElementRecord& element = g_open.document.elements()[index];
    if (!element.has_picture()) {
        ui_message(g_hwnd_main, txt::bitte_markieren_sie_ein_bild_welches, txt::freistellen);
        return;
    }
    if (!element.is_picture()) {
        undo_push_before_change();
        element = shape_uncut_picture(element);
    }
    draw_outline_for(index);
}

// Puts the cut picture in place of the old one and takes away what it was cut with.
static void cut_along(int picture, int outline)
{
    Elements& elements = g_open.document.elements();
    ElementRecord cut = elements[picture];
    if (elements[outline].kind == ElementKind::polygon) {
        cut = shape_make_cutout_element(elements[outline], cut);
    } else if (!shape_crop_picture(g_open.view, cut, elements[outline])) {
        ui_message(g_hwnd_main, txt::diese_funktion_wird_fuer_dieses_32508);
        return;
    }
    undo_push_before_change();
    elements[picture] = std::move(cut);
    doc_remove_element(elements, outline);
    canvas_select({picture - (outline < picture)});
}

void shape_cutout_command()
{
    const Elements& elements = g_open.document.elements();
    const auto& selection = g_open.selection;
    if (selection.size() == 1)
        return cut_alone(selection[0]);
    const auto picture = std::ranges::find_if(selection, [&](int index) { return elements[index].has_picture(); });
    const auto outline = std::ranges::find_if(selection, [&](int index) { return elements[index].is_drawn(); });
    if (selection.size() == 2 && picture != selection.end() && outline != selection.end())
        return cut_along(*picture, *outline);
    ui_message(g_hwnd_main, txt::bitte_markieren_sie_ein_bild_und_eine, txt::freistellen);
}

void shape_crop_command()
{
    const auto& selection = g_open.selection;
    if (selection.size() != 1 || !g_open.document.elements()[selection[0]].has_picture()) {
        ui_message(g_hwnd_main, txt::bitte_markieren_sie_mindestens_ein_32936);
        return;
    }
    canvas_set_tool(ToolMode::crop_picture);
    g_crop_element = selection[0];
}
