#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/picture_editing.h"
#include "app/surface_commands.h"
#include "app/view_zoom.h"
#include "canvas/canvas_state.h"
#include "canvas/view_aids_sheet.h"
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

static void zoom_in(int) { app_zoom_in(); }
static void zoom_out(int) { app_zoom_out(); }

static void show_whole_label(int)
{
    g_document_events.leave_tool_mode();
    app_show_whole_label();
}

static void switch_sheet_view(int) { app_switch_sheet_view(); }

static void show_object_menu(int) { canvas_show_object_menu_at_element(); }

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
    {command_zoom_in, nullptr, nullptr, zoom_in},
    {command_zoom_out, nullptr, nullptr, zoom_out},
    {command_whole_label, "Menü_Ansicht.htm", "IM0302.SCM", show_whole_label},
    {command_sheet_view, "Bogenansicht.htm", "IM0304.SCM", switch_sheet_view, nullptr, ends_typing},
    {command_object_menu, "objektorientiertes_Menü.htm", nullptr, show_object_menu},
    {command_refresh, "Aktualisieren.htm", "IM0300.SCM", refresh},
    {command_folder_help_line, "Zur_Ordnerhilfslinie.htm", "IM040404.SCM", app_show_view_aids},
    {command_place_card_centre, "Kartenmitte.htm", "IM0603.SCM", app_show_view_aids},
    {command_preset_help_lines, "Vorgegebene_Hilfslinien.htm", "IM0603.SCM", opens<view_show_preset_help_lines_dialog>,
     nullptr, 0, 0, "Vorgegebene_bearbeiten.htm"},
};
const std::span<const Command> view_commands = commands;
