#include "app/commands.h"
#include "app/main_frame.h"
#include "canvas/canvas_state.h"
#include "ui/command_numbers.h"

static void hide_or_show_toolbar(int) { app_show_toolbar(g_canvas.layout.second_bar > 0); }

// What app_run_command does after every command that has a tool window
static void only_open_window(int) {}

static constexpr Command commands[] = {
    {command_text_shape_tools, "Toolbar_Textform.htm", "IM060705.SCM", only_open_window},
    {command_align_tools, "Toolbar_ausrichten.htm", "IM050203.SCM", only_open_window},
    {command_lock_tools, "Toolbar_festsetzen.htm", "IM050106.SCM", only_open_window},
    {command_work_area_tools, "Toolbar_Arbeitsbereich.htm", "IM020702.SCM", only_open_window},
    {command_copy_tools, "Toolbar_kopieren.htm", "IM041002.SCM", only_open_window},
    {command_turn_tools, "Toolbar_drehen.htm", "IM0702.SCM", only_open_window},
    {command_size_tools, "Toolbar_Grafik_zoomen.htm", "IM060901.SCM", only_open_window},
    {command_series_tools, "Toolbar__Serien.htm", "IM040601.SCM", only_open_window},
    {command_picture_tools, "Toolbar_Grafik_laden.htm", "IM040202.SCM", only_open_window},
    {command_text_line_tools, "Toolbar_trennen.htm", "IM060709.SCM", only_open_window},
    {command_append_tools, "Ordnungszahlen_vor_den_Text.htm", "IM040102.SCM", only_open_window},
    {command_view_aid_tools, "Toolbar_Hilfslinie.htm", "IM040401.SCM", only_open_window},
    {command_date_tools, "Toolbar_Datum.htm", "IM040902.SCM", only_open_window},
    {command_database_tools, "Toolbar_Datenbank.htm", "IM0801.SCM", only_open_window},
    {command_barcode_tools, "Toolbar_Barcode.htm", "IM0408.SCM", only_open_window},
    {command_catalogue_tools, "Toolbar_Katalog.htm", "IM11001.SCM", only_open_window},
    {command_toolbar, nullptr, nullptr, hide_or_show_toolbar},
};
const std::span<const Command> tool_window_commands = commands;
