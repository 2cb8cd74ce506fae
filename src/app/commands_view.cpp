#include "app/commands.h"

#include <algorithm>

#include "app/menus.h"
#include "app/surface_commands.h"
#include "app/view_zoom.h"
#include "canvas/canvas_state.h"
#include "doc/open_document.h"
#include "formats/zoom_steps.h"
#include "support/settings.h"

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

static void show_sheet(int) { app_show_sheet(); }

static void show_object_menu(int)
{
    app_show_context_menu({ini_read_int("Toolbar", "XPos", 300), ini_read_int("Toolbar", "YPos", 77)});
}

static void refresh(int)
{
    g_document_events.leave_tool_mode();
    RedrawWindow(GetAncestor(g_canvas.canvas, GA_ROOT), nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
}

static constexpr Command commands[] = {
    {1480, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1490, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1500, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1510, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1520, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1530, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1540, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1550, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1560, "Menü_Ansicht.htm", "IM0301.SCM", set_zoom},
    {1478, "", "", zoom_in, 0},
    {1479, "", "", zoom_out, 0},
    {194, "Menü_Ansicht.htm", "IM0302.SCM", show_whole_label},
    {309, "Bogenansicht.htm", "IM0304.SCM", show_sheet},
    {299, "objektorientiertes_Menü.htm", "", show_object_menu, by_pointer | by_page},
    {40007, "Aktualisieren.htm", "IM0300.SCM", refresh},
    {166, "Zur_Ordnerhilfslinie.htm", "IM040404.SCM", app_show_view_aids},
    {373, "Kartenmitte.htm", "IM0603.SCM", app_show_view_aids},
    {993, "Vorgegebene_Hilfslinien.htm", "IM0603.SCM", app_show_preset_lines, by_all, 0, "Vorgegebene_bearbeiten.htm"},
};
const std::span<const Command> view_commands = commands;
