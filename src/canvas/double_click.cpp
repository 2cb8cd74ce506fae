#include "canvas/double_click.h"

#include <algorithm>

#include "barcode/symbology.h"
#include "canvas/canvas_state.h"
#include "canvas/caret_keys.h"
#include "canvas/go_on_typing.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "canvas/text_place.h"
#include "canvas/work_areas.h"
#include "doc/undo.h"
#include "geometry/selection.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

int canvas_edit_command(const ElementRecord& element)
{
    if (element.kind == ElementKind::barcode)
        if (const auto symbology = bc_find_symbology(element.text); symbology && bc_row(*symbology).command)
            return bc_row(*symbology).command;
    if (element.is_circle_part())
        return command_change_text_circle;
    if (element.kind == ElementKind::running_number && element.is_plain_text())
        return command_number_series;
    return doc_kind_row(element.kind).edit_command;
}

static void run_on(int index, int command)
{
    g_open.selection = {index};
    ui_run_command(command);
}

static void edit_element(int index)
{
    const ElementRecord& element = g_open.document.elements()[index];
    const int command = canvas_edit_command(element);
    if (command == 0)
        return;
    if (element.has_only_begun())
        return ui_run_command(command);  // begun by the first click: the command makes a text there
    canvas_set_tool(ToolMode::select);
    run_on(index, command);
}

// The first click has selected it or put the caret into it, if no tool was armed.
static std::optional<int> clicked_element(POINT pointer)
{
    if (g_canvas.caret_shown)
        return g_open.current_element;
    return g_open.selection.size() == 1 ? g_open.selection.front() : geo_find_element_at(g_open.scene(), pointer);
}

// The first click with a pen has left a dot.
static void take_dot_back(POINT pointer)
{
    const auto hit = geo_find_element_at(g_open.scene(), pointer);
    const ElementRecord* dot = hit ? &g_open.document.elements()[*hit] : nullptr;
    constexpr int largest_dot = 5;
    if (dot && dot->kind == ElementKind::polygon && std::max(dot->box_width, dot->box_height) <= largest_dot)
        undo_step_back();
}

// Who was typing types on behind what the dialog has left: letters would replace a text that stayed selected.
static void edit_and_type_on(int index)
{
    const auto typing = canvas_present_typing();
    edit_element(index);
    if (!typing)
        return;
    canvas_start_text_edit();
    if (!canvas_caret_key(VK_END))
        canvas_go_on_typing(*typing);
}

void canvas_open_selected()
{
    if (g_open.selection.size() == 1)
        edit_element(g_open.selection.front());
}

void canvas_mouse_double_click(POINT pointer)
{
    if (!canvas_point_in_work_area(pointer)) {
        MessageBeep(0);
        return;
    }
    if (g_canvas.filling_in || g_canvas.take_text)
        return;
    switch (g_canvas.tool.mode) {
    case ToolMode::freehand:
        take_dot_back(pointer);
        canvas_set_tool(ToolMode::select);
        [[fallthrough]];
    case ToolMode::type_text:
    case ToolMode::select:
        if (const auto clicked = clicked_element(pointer))
            edit_and_type_on(*clicked);
        return;
    default:  // a quick second press
        return canvas_mouse_press(pointer);
    }
}
