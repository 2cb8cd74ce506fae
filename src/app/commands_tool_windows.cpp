#include "app/commands.h"
#include "app/main_frame.h"
#include "canvas/canvas_state.h"

static void hide_or_show_toolbar(int) { app_show_toolbar(g_canvas.layout.second_bar > 0); }

// What app_run_command does after every command that has a tool window
static void only_open_window(int) {}

static constexpr Command commands[] = {
    {357, "Toolbar_Textform.htm", "IM060705.SCM", only_open_window, by_pointer},
    {363, "Toolbar_ausrichten.htm", "IM050203.SCM", only_open_window, by_pointer},
    {387, "Toolbar_festsetzen.htm", "IM050106.SCM", only_open_window, by_pointer},
    {389, "Toolbar_Arbeitsbereich.htm", "IM020702.SCM", only_open_window, by_pointer},
    {391, "Toolbar_kopieren.htm", "IM041002.SCM", only_open_window, by_pointer},
    {392, "Toolbar_drehen.htm", "IM0702.SCM", only_open_window, by_pointer},
    {393, "Toolbar_Grafik_zoomen.htm", "IM060901.SCM", only_open_window, by_pointer},
    {394, "Toolbar__Serien.htm", "IM040601.SCM", only_open_window, by_pointer | by_movie},
    {395, "Toolbar_Grafik_laden.htm", "IM040202.SCM", only_open_window, by_pointer | by_movie},
    {404, "Toolbar_trennen.htm", "IM060709.SCM", only_open_window, by_pointer},
    {405, "Ordnungszahlen_vor_den_Text.htm", "IM040102.SCM", only_open_window, by_pointer},
    {409, "Toolbar_Hilfslinie.htm", "IM040401.SCM", only_open_window, by_pointer | by_movie},
    {419, "Toolbar_Datum.htm", "IM040902.SCM", only_open_window, by_pointer},
    {421, "Toolbar_Datenbank.htm", "IM0801.SCM", only_open_window, by_pointer},
    {451, "Toolbar_Barcode.htm", "IM0408.SCM", only_open_window, by_pointer},
    {457, "Toolbar_Katalog.htm", "IM11001.SCM", only_open_window, by_pointer},
    {187, "", "", hide_or_show_toolbar, 0},
};
const std::span<const Command> tool_window_commands = commands;
