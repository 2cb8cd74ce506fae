#include "app/commands.h"

#include "app/command_steps.h"
#include "app/main_frame.h"
#include "app/settings.h"
#include "app/status_bar.h"
#include "canvas/canvas_state.h"
#include "formats/format_lookup.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/settings.h"
#include "support/text.h"
#include "ui/command_numbers.h"
#include "ui/folder_dialogs.h"
#include "ui/questions.h"

// What the program opens at the next start: the sample, this file, this format, or nothing.
static void choose_start(int command)
{
    for (const int choice : {command_start_with_sample, command_start_with_file, command_start_with_format})
        app_set_switch(*app_find_switch(choice), choice == command);
}
static constexpr int nothing = 0;

static void start_with_sample(int command)
{
    const bool on = !g_switches.start_with_sample;
    choose_start(on ? command : nothing);
    ui_show_notice(on ? txt::das_programm_startet_mit_demo_datei : txt::das_programm_startet_ohne_datei);
}

static void start_with_this_file(int command)
{
    const bool is_chosen =
        g_switches.start_with_file && (g_open.path.empty() || ini_read("Start", "Datei") == g_open.path);
    const bool is_wanted = !is_chosen && app_has_file();
    choose_start(is_wanted ? command : nothing);
    if (!is_wanted)
        return ui_show_notice(txt::das_programm_startet_ohne_datei);
    // Should the file be gone, its format is offered.
    app_set_switch(*app_find_switch(command_start_with_format), true);
    app_store_format_choice("Start");
    ini_write("Start", "Datei", g_open.path);
    ui_show_notice(fill_in(txt::das_programm_startet_beim_naechsten_32837, {g_open.path}));
}

static void start_with_this_format(int command)
{
    if (g_switches.start_with_format && !g_switches.start_with_file) {
        choose_start(nothing);
        return ui_show_notice(txt::das_programm_startet_beim_naechsten_32840);
    }
    choose_start(command);
    app_store_format_choice("Start");
    ui_show_notice(
        fill_in(txt::das_programm_startet_beim_naechsten_32838, {fmt_shown_name(g_open.document.format.name)}));
}

static void turn_switch(int command)
{
    const SwitchRow& row = *app_find_switch(command);
    app_set_switch(row, !*row.value);
    g_document_events.layout();
}

static void change_toolbar(int command)
{
    turn_switch(command);
    app_rebuild_toolbar();
}

static void set_unit(int command)
{
    measure_unit = command == command_unit_pixel ? MeasureUnit::pixel
                   : command == command_unit_mm  ? MeasureUnit::mm
                                                 : MeasureUnit::inch;
    ini_write("Einheit", "Masstab", static_cast<int>(measure_unit));
    app_refresh_status_bar();
    InvalidateRect(g_canvas.desk, nullptr, TRUE);  // the rulers
    SetFocus(g_canvas.canvas);
}

static constexpr Command commands[] = {
    {command_start_with_sample, "Demo_Datei_starten.htm", "IM011210.SCM", start_with_sample},
    {command_start_with_file, "Mit_dieser_Datei_starten.htm", "IM011201.SCM", start_with_this_file},
    {command_start_with_format, "Mit_diesem_Format_starten.htm", "IM011202.SCM", start_with_this_format},
    {command_first_steps, "Erste_Schritte.htm", "IM011209.SCM", turn_switch},
    {command_desk_picture, "Hintergrundgrafik_anzeigen.htm", "IM011204.SCM", turn_switch},
    {command_professional_toolbar, "Symbolleiste.htm", "IM011203.SCM", change_toolbar},
    {command_unit_pixel, "Einheit.htm", "IM011205.SCM", set_unit},
    {command_unit_mm, "Einheit.htm", "IM011205.SCM", set_unit},
    {command_unit_inch, "Einheit.htm", "IM011205.SCM", set_unit},
    {command_rulers, "Lineal.htm", "IM011206.SCM", turn_switch},
    {command_sheet_preview, "Bogenvorschau.htm", "IM011208.SCM", turn_switch},
    {command_choose_data_folder, "Daten_Verzeichnis.htm", "IM1203.SCM", does<app_choose_data_folder>},
};
const std::span<const Command> settings_commands = commands;
