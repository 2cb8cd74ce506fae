#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/picture_editing.h"
#include "app/view_zoom.h"
#include "canvas/canvas_state.h"
#include "canvas/work_windows.h"
#include "doc/open_document.h"
#include "formats/zoom_steps.h"
#include "support/settings.h"
#include "ui/command_numbers.h"

// Text shapes as large as that would take minutes to draw.
static bool is_too_large_for_text_shapes()
{
    constexpr int widest = 780, highest = 1111;
    const View& view = g_open.view;
    if (view.label_width() < widest && view.label_height() < highest)
        return false;
    const auto is_shape = [](int index) { return g_open.document.elements()[index].kind == ElementKind::text_shape; };
    return std::any_of(g_open.selection.begin(), g_open.selection.end(), is_shape);
}

static void set_zoom(int command)
{
    if (command == zoom_steps.back().command && is_too_large_for_text_shapes())
        return;
    app_set_zoom(zoom_step_of_command(command));
    ini_write("Einheit", "ZOOM", command);
}

static void show_whole_label(int)
{
    g_document_events.leave_tool_mode();
    app_show_whole_label();
}

static void refresh(int)
{
    g_document_events.leave_tool_mode();
    app_fetch_changed_pictures();
    RedrawWindow(GetAncestor(g_canvas.canvas, GA_ROOT), nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
}

static constexpr Command commands[] = {
    {command_zoom_33, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {command_zoom_45, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {command_zoom_50, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {command_zoom_75, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {command_full_size, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {command_zoom_150, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {command_zoom_200, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {command_zoom_300, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {command_zoom_400, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {command_zoom_in, nullptr, nullptr, does<app_zoom_in>},
    {command_zoom_out, nullptr, nullptr, does<app_zoom_out>},
    {command_whole_label, "Menü_Ansicht.htm", "IM0302.SCM", show_whole_label},
    {command_sheet_view, "Bogenansicht.htm", "IM0304.SCM", does<app_switch_sheet_view>, nullptr, ends_typing},
    {command_object_menu, "objektorientiertes_Menü.htm", nullptr, does<canvas_show_object_menu_at_element>},
    {command_refresh, "Aktualisieren.htm", "IM0300.SCM", refresh},
};
const std::span<const Command> view_commands = commands;
