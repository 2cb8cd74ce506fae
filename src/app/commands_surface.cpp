#include "app/commands.h"

#include "app/command_steps.h"
#include "canvas/canvas_state.h"
#include "canvas/help_line_wizard.h"
#include "canvas/mouse.h"
#include "canvas/register_page.h"
#include "canvas/selecting.h"
#include "canvas/view_aids_sheet.h"
#include "canvas/work_areas.h"
#include "doc/open_document.h"
#include "format_dialogs/envelope_dialogs.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

// What sets up the work surface: lines that help, and the areas in which a label is edited.

static void show_view_aids(int command)
{
    const ViewAidsPage page = command == command_grid                ? ViewAidsPage::grid
                              : command == command_points            ? ViewAidsPage::points
                              : command == command_place_card_centre ? ViewAidsPage::card_centre
                              : command == command_edit_help_lines   ? ViewAidsPage::help_lines
                                                                     : ViewAidsPage::register_division;
    const CommandDialog dialog;
    if (page == ViewAidsPage::register_division && !view_can_have_register(g_open.document.format))
        ui_message(g_hwnd_main, txt::diese_funktion_wird_nur_beim_a4);
    else
        view_show_view_aids_sheet(g_hwnd_main, page);
}

static void make_help_lines(int)
{
    Answer replace = Answer::yes;
    if (!g_open.document.help_lines.empty())
        replace = ui_ask_yes_no_cancel(g_hwnd_main, txt::moechten_sie_die_alten_hilfslinien, txt::hinweis);
    if (replace == Answer::no)
        return show_view_aids(command_edit_help_lines);
    if (replace == Answer::cancel)
        return;
    canvas_select({});
    const CommandDialog dialog;
    view_run_help_line_wizard(g_hwnd_main);
}

static void set_up_work_area(int command)
{
    const CommandDialog dialog;
    if (command == command_choose_work_area)
        canvas_show_work_area_activation_dialog(g_hwnd_main);
    else
        canvas_show_work_area_size_dialog(g_hwnd_main);
    canvas_select({});
}

static void frame_work_area(int)
{
    if (g_open.document.work_area_count >= max_work_areas) {
        ui_error(g_canvas.canvas, txt::maximale_anzahl_von_elementen);
        return;
    }
    canvas_select({});
    canvas_set_tool({ToolMode::frame_work_area});
    app_finish_command();
}

static void show_card_centre(int)
{
    g_canvas.card_centre = !g_canvas.card_centre;
    doc_show_again();
}

static bool is_envelope()
{
    if (g_open.document.format.category == category_envelope)
        return true;
    ui_message(g_hwnd_main, txt::diese_funktion_wird_nur_fuer_kuverts);
    return false;
}

static void place_address(int)
{
    const CommandDialog dialog;
    if (is_envelope())
        fmt_show_address_position_dialog(g_hwnd_main);
}

static void show_flap(int)
{
    const CommandDialog dialog;
    if (is_envelope())
        fmt_show_flap_view_dialog(g_hwnd_main);
}

static constexpr Command commands[] = {
    {command_make_help_lines, "Hilfslinien_einrichten.htm", "IM040401.SCM", make_help_lines},
    {command_edit_help_lines, "Hilfslinien_bearbeiten.htm", "IM0603.SCM", show_view_aids},
    {command_preset_help_lines, "Vorgegebene_Hilfslinien.htm", "IM0603.SCM", opens<view_show_preset_help_lines_dialog>,
     nullptr, 0, "Vorgegebene_bearbeiten.htm"},
    {command_grid, "Hilfsgitter.htm", "IM040402.SCM", show_view_aids},
    {command_points, "Hilfspunkte.htm", "IM040403.SCM", show_view_aids},
    {command_register_lines, "Registerdeckblatt_Hilfslinie.htm", "IM040405.SCM", show_view_aids},
    {command_folder_help_line, "Zur_Ordnerhilfslinie.htm", "IM040404.SCM", show_view_aids},
    {command_show_card_centre, "Kartenmitte.htm", "IM040406.SCM", show_card_centre},
    {command_place_card_centre, "Kartenmitte.htm", "IM0603.SCM", show_view_aids},
    {command_envelope_flap, "Kuvert_Laschenansicht.htm", "IM040407.SCM", show_flap},
    {command_envelope_address, "Kuvert_Adressposition.htm", "IM040408.SCM", place_address},
    {command_define_work_area, "Arbeitsbereich_definieren.htm", "IM020702.SCM", frame_work_area, nullptr,
     not_for_parts},
    {command_work_area_size, "Arbeitsbereich_Größe_ändern.htm", "IM020701.SCM", set_up_work_area},
    {command_choose_work_area, "Arbeitsbereich_de-_aktivieren.htm", "IM020703.SCM", set_up_work_area, nullptr,
     not_for_parts},
    {command_enlarge_work_surface, "Arbeitsfläche_vergrößern.htm", "IM060604.SCM",
     opens<canvas_show_enlarge_work_surface_dialog>},
};
const std::span<const Command> surface_commands = commands;
