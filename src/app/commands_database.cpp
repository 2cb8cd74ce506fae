#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/main_frame.h"
#include "app/view_zoom.h"
#include "canvas/canvas_state.h"
#include "canvas/selected_elements.h"
#include "database/change_table_dialog.h"
#include "database/convert_table.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "database/open_database.h"
#include "database/record_editor.h"
#include "database/series_manager.h"
#include "database/value_window.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/undo.h"
#include "files/catalogue_copy_dialog.h"
#include "files/catalogue_dialog.h"
#include "files/catalogue_entry_dialog.h"
#include "files/cd_export_wizards.h"
#include "files/field_window.h"
#include "files/input_fields.h"
#include "files/sibling_programs.h"
#include "files/template_export.h"
#include "print_jobs/record_sheet.h"
#include "print_jobs/records_dialog.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/command_numbers.h"
#include "ui/dialog_parts.h"
#include "ui/help.h"
#include "ui/main_window.h"
#include "ui/questions.h"

static const DatabaseLink& open_table() { return g_open.document.database; }

// A window beside the label shows the table. False: nothing else may use the table now, and the user was told.
static bool is_table_free()
{
    if (!ui_back_to_modeless_dialog())
        return true;
    ui_message(g_hwnd_main, fill_in(txt::schliessen_sie_zuerst_das_fenster, {ui_get_window_text(g_modeless_dialog)}));
    return false;
}

static bool can_change_table()
{
    if (!is_table_free())
        return false;
    if (!dbs_has_table())
        ui_message(g_hwnd_main, txt::sie_muessen_erst_eine_datenbank);
    else if (!dbs_check_dbase(g_hwnd_main, open_table()))
        return false;
    else if (dbf_test_auf_dbf(open_table().path) <= 0)
        dbs_tell_unreadable(g_hwnd_main, open_table().path);
    else
        return true;
    return false;
}

static void show_table_dialog(bool (*show)(HWND owner))
{
    if (!is_table_free())
        return;
    const CommandDialog dialog;
    show(g_hwnd_main);
}
static void create_database(int) { show_table_dialog(dbs_create_database); }
static void open_database(int)
{
    show_table_dialog([](HWND owner) { return dbs_open_database(owner); });
}
static void convert_database(int) { show_table_dialog(dbs_convert_database); }

static void change_database(int)
{
    const CommandDialog dialog;
    if (!can_change_table())
        return;
    const std::vector<std::string> fields = dbs_field_names(open_table());
    dbs_show_edit_dialog(g_hwnd_main, open_table().path);
    dbs_follow_changed_fields(fields);
}

static void edit_records(int)
{
    const CommandDialog dialog;
    if (can_change_table())
        dbs_show_record_edit_dialog(g_hwnd_main, open_table().path, 1);
}

static void show_records(int)
{
    if (!doc_has_fields(g_open.document.elements()))
        return app_refuse(txt::erstellen_sie_bitte_zuerst_eine);
    const CommandDialog dialog;
    dbs_show_records_dialog(g_hwnd_main);
}

static void arrange_fields(int)
{
    if (ui_back_to_modeless_dialog())
        return;
    g_document_events.leave_tool_mode();
    if (dbs_has_table())
        dbs_open_field_window(g_hwnd_main);
    else
        app_refuse(txt::sie_muessen_erst_eine_datenbankserie);
}

static void take_text_from_database(int)
{
    if (ui_back_to_modeless_dialog())
        return;
    g_document_events.leave_tool_mode();
    if (dbs_has_table() || dbs_open_database(g_hwnd_main))
        dbs_open_value_window(g_hwnd_main);
}

static void manage_series(int)
{
    if (!is_table_free() || !app_confirm_discard())
        return;
    const bool finished = [] {
        const KeptDocument before;
        const UndoPause pause;  // its steps remain as well
        doc_reset_document();
        g_open.document.database = before.open.document.database;  // opened for this series, as a rule
        app_show_opened_document();
        const CommandDialog dialog;
        if (ser_show_series_manager(g_hwnd_main))
            return true;
        doc_put_back(before);
        return false;
    }();
    if (!finished)
        return;
    undo_clear_all();
    doc_set_modified(true);
    dbs_open_field_window(g_hwnd_main, true);
}

// ---- Catalogues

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

static void export_catalogue_cd(int)
{
    const CommandDialog dialog;
    if (const auto folder = xchg_find_catalogue_program())
        xchg_run_catalogue_export_wizard(g_hwnd_main, *folder);
}

// ---- Templates, and the program that fills them in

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

static void export_template_and_start(int)
{
    opens<fill_show_export_dialog>(0);
    xchg_start_template_program(true);
}

static void start_template_program(int) { xchg_start_template_program(false); }

static void export_template_cd(int)
{
    const CommandDialog dialog;
    if (const auto folder = xchg_find_template_program())
        xchg_run_template_export_wizard(g_hwnd_main, *folder);
}

static constexpr Command commands[] = {
    {command_manage_series, "Serienmanager.htm", "IM0801.SCM", manage_series, nullptr, not_for_parts},
    {command_create_database, "Datenbank_erstellen.htm", "IM0802.SCM", create_database},
    {command_open_database, "Datenbank_öffnen.htm", "IM0803.SCM", open_database},
    {command_show_records, "Datensätze_anzeigen.htm", "IM080404.SCM", show_records},
    {command_edit_records, "Datensatz_bearbeiten.htm", "IM080405.SCM", edit_records, nullptr, needs_table},
    {command_arrange_fields, "Seriengestaltung_bearbeiten.htm", "IM080403.SCM", arrange_fields, nullptr, needs_table},
    {command_text_from_database, "Text_aus_Datenbank.htm", "IM041004.SCM", take_text_from_database, nullptr,
     needs_table},
    {command_change_database, "Datenbank_ändern.htm", "IM080402.SCM", change_database, nullptr, needs_table},
    {command_enter_into_catalogue, "Aufkleber_in_einem_Katalog_erfassen.htm", "IM11001.SCM", enter_into_catalogue},
    {command_search_catalogue, "Suchen.htm", "IM11002.SCM", opens_in_place<cat_show_catalogue_dialog>},
    {command_export_catalogue_cd, "export_katalog.htm", "IM11003.SCM", export_catalogue_cd},
    {command_copy_catalogue, "katalog_export_extern.htm", "IM11004.SCM", opens<cat_show_copy_catalogue_dialog>},
    {command_create_input_fields, "Texteingabefelder_anlegen.htm", "IM1001.SCM", create_input_fields},
    {command_export_template, "mvx_export.htm", "IM1002.SCM", opens<fill_show_export_dialog>},
    {command_start_template_program, "Texteingabefelder_verwenden.htm", "IM1003.SCM", start_template_program},
    {command_export_template_and_start, "mvx_export_start.htm", "IM1004.SCM", export_template_and_start},
    {command_export_template_cd, "export_mervask.htm", "IM1005.SCM", export_template_cd},
    {command_export_template_to_folder, "mvx_export_extern.htm", "IM1006.SCM", opens<fill_show_export_external_dialog>},
    {command_print_records, "DB_drucken.htm", "ID011325.SCM", opens<dbs_show_db_print_sheet>},
    {command_print_records_of_table, "DB_drucken.htm", "ID011325.SCM", opens<dbs_show_db_print_sheet>, nullptr,
     needs_table},
    {command_convert_database, "Datenbank_konvertieren.htm", "IM080501.SCM", convert_database, nullptr, needs_table},
    {command_use_input_fields, "Texteingabefelder_verwenden.htm", "IM040201.SCM"},
    {command_open_template, "Vorlage_öffnen.htm"},
    {command_import_template, "Vorlage_importieren.htm"},
    {command_edit_template, "Vorlage_bearbeiten.htm", "IM010104.SCM", show_own_page},
};
const std::span<const Command> table_commands = commands;
