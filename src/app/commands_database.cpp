#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/database_commands.h"
#include "app/exchange_commands.h"
#include "canvas/canvas_state.h"
#include "canvas/selected_elements.h"
#include "doc/document_operations.h"
#include "files/catalogue_copy_dialog.h"
#include "files/catalogue_dialog.h"
#include "files/catalogue_entry_dialog.h"
#include "files/input_fields.h"
#include "files/template_export.h"
#include "strings_main.h"
#include "ui/command_numbers.h"
#include "ui/help.h"
#include "ui/main_window.h"
#include "ui/questions.h"

static void enter_into_catalogue(int)
{
    if (ui_back_to_modeless_dialog())
        return;
    g_document_events.leave_tool_mode();
    if (!doc_has_room_for())
        return;
    if (app_save_changes())
        cat_show_entry_dialog(g_hwnd_main);
}

static void create_input_fields(int)
{
    if (g_open.selection.empty())
        return app_refuse(txt::bitte_markieren_sie_mindestens_einen_2971);
    if (!std::ranges::all_of(canvas_selected_elements(), [](const auto* e) { return fill_can_be_input_field(*e); }))
        return app_refuse(txt::diese_funktion_gilt_nur_fuer_texte);
    Answer alone = Answer::no;
    if (fill_has_input_fields(g_open.document.elements()))
        alone = ui_ask_yes_no_cancel(g_canvas.canvas, txt::es_gibt_schon_eingabefelder_moechten, txt::hinweis);
    if (alone == Answer::cancel)
        return;
    const std::vector<int> chosen = g_open.selection;
    const CommandDialog dialog;
    fill_show_create_fields_dialog(g_hwnd_main, chosen, alone == Answer::yes);
}

static void show_own_page(int number) { help_show_topic(g_hwnd_main, app_find_command(number)->page); }

static constexpr Command commands[] = {
    {command_manage_series, "Serienmanager.htm", "IM0801.SCM", app_manage_series, nullptr, not_for_parts},
    {command_create_database, "Datenbank_erstellen.htm", "IM0802.SCM", app_create_database},
    {command_open_database, "Datenbank_öffnen.htm", "IM0803.SCM", app_open_database},
    {command_show_records, "Datensätze_anzeigen.htm", "IM080404.SCM", app_show_records},
    {command_edit_records, "Datensatz_bearbeiten.htm", "IM080405.SCM", app_edit_records, nullptr, needs_table},
    {command_arrange_fields, "Seriengestaltung_bearbeiten.htm", "IM080403.SCM", app_arrange_fields, nullptr,
     needs_table},
    {command_change_database, "Datenbank_ändern.htm", "IM080402.SCM", app_change_database, nullptr, needs_table},
    {command_enter_into_catalogue, "Aufkleber_in_einem_Katalog_erfassen.htm", "IM11001.SCM", enter_into_catalogue},
    {command_search_catalogue, "Suchen.htm", "IM11002.SCM", opens_in_place<cat_show_catalogue_dialog>},
    {command_export_catalogue_cd, "export_katalog.htm", "IM11003.SCM", app_export_catalogue_cd},
    {command_copy_catalogue, "katalog_export_extern.htm", "IM11004.SCM", opens<cat_show_copy_catalogue_dialog>},
    {command_create_input_fields, "Texteingabefelder_anlegen.htm", "IM1001.SCM", create_input_fields},
    {command_export_template, "mvx_export.htm", "IM1002.SCM", opens<fill_show_export_dialog>},
    {command_start_template_program, "Texteingabefelder_verwenden.htm", "IM1003.SCM", app_start_template_program},
    {command_export_template_and_start, "mvx_export_start.htm", "IM1004.SCM", app_export_template_and_start},
    {command_export_template_cd, "export_mervask.htm", "IM1005.SCM", app_export_template_cd},
    {command_export_template_to_folder, "mvx_export_extern.htm", "IM1006.SCM", opens<fill_show_export_external_dialog>},
    {command_print_records, "DB_drucken.htm", "ID011325.SCM", app_print_records},
    {command_print_records_of_table, "DB_drucken.htm", "ID011325.SCM", app_print_records, nullptr, needs_table},
    {command_convert_database, "Datenbank_konvertieren.htm", "IM080501.SCM", app_convert_database, nullptr,
     needs_table},
    {command_use_input_fields, "Texteingabefelder_verwenden.htm", "IM040201.SCM"},
    {command_open_template, "Vorlage_öffnen.htm"},
    {command_import_template, "Vorlage_importieren.htm"},
    {command_edit_template, "Vorlage_bearbeiten.htm", "IM010104.SCM", show_own_page},
};
const std::span<const Command> table_commands = commands;
