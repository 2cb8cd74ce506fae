#include "app/commands.h"
#include "app/main_frame.h"
#include "canvas/canvas_state.h"

static void hide_or_show_toolbar(int) { app_show_toolbar(g_canvas.layout.second_bar > 0); }

static constexpr Command commands[] = {
    {357, "Toolbar_Textform.htm", "", nullptr, by_pointer},
    {363, "Toolbar_ausrichten.htm", "", nullptr, by_pointer},
    {387, "Toolbar_festsetzen.htm", "", nullptr, by_pointer},
    {389, "Toolbar_Arbeitsbereich.htm", "", nullptr, by_pointer},
    {391, "Toolbar_kopieren.htm", "", nullptr, by_pointer},
    {392, "Toolbar_drehen.htm", "", nullptr, by_pointer},
    {393, "Toolbar_Grafik_zoomen.htm", "", nullptr, by_pointer},
    {394, "Toolbar__Serien.htm", "IM040601.SCM", nullptr, by_pointer | by_movie},
    {395, "Toolbar_Grafik_laden.htm", "IM040202.SCM", nullptr, by_pointer | by_movie},
    {404, "Toolbar_trennen.htm", "", nullptr, by_pointer},
    {405, "Ordnungszahlen_vor_den_Text.htm", "", nullptr, by_pointer},
    {409, "Toolbar_Hilfslinie.htm", "IM040401.SCM", nullptr, by_pointer | by_movie},
    {419, "Toolbar_Datum.htm", "", nullptr, by_pointer},
    {421, "Toolbar_Datenbank.htm", "", nullptr, by_pointer},
    {451, "Toolbar_Barcode.htm", "", nullptr, by_pointer},
    {457, "Toolbar_Katalog.htm", "", nullptr, by_pointer},
    {187, "", "", hide_or_show_toolbar, 0},
};
const std::span<const Command> tool_window_commands = commands;
