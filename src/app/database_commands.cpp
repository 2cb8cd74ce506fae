#include "app/database_commands.h"

#include "app/command_steps.h"
#include "app/main_frame.h"
#include "app/view_zoom.h"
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
#include "files/field_window.h"
#include "print_jobs/record_sheet.h"
#include "print_jobs/records_dialog.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/dialog_parts.h"
#include "ui/main_window.h"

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
    else if (!dbs_is_dbase(open_table()))
        ui_message(g_hwnd_main, txt::diese_funktion_gilt_nur_fuer_dbase, txt::hinweis, MB_OK | MB_ICONSTOP);
    else if (dbf_test_auf_dbf(open_table().path) <= 0)
        dbs_tell_unreadable(g_hwnd_main, open_table().path);
    else
        return true;
    return false;
}

void app_create_database(int)
{
    if (!is_table_free())
        return;
    const CommandDialog dialog;
    dbs_create_database(g_hwnd_main);
}

void app_open_database(int)
{
    if (!is_table_free())
        return;
    const CommandDialog dialog;
    dbs_open_database(g_hwnd_main);
}

void app_convert_database(int)
{
    if (!is_table_free())
        return;
    const CommandDialog dialog;
    dbs_convert_database(g_hwnd_main);
}

void app_change_database(int)
{
    const CommandDialog dialog;
    if (!can_change_table())
        return;
    const std::vector<std::string> fields = dbs_field_names(open_table());
    dbs_show_edit_dialog(g_hwnd_main, open_table().path);
    dbs_follow_changed_fields(fields);
}

void app_edit_records(int)
{
    const CommandDialog dialog;
    if (can_change_table())
        dbs_show_record_edit_dialog(g_hwnd_main, open_table().path, 1);
}

void app_show_records(int)
{
    if (!doc_has_fields(g_open.document.elements()))
        return app_refuse(txt::erstellen_sie_bitte_zuerst_eine);
    const CommandDialog dialog;
    dbs_show_records_dialog(g_hwnd_main);
}

void app_print_records(int)
{
    const CommandDialog dialog;
    dbs_show_db_print_sheet(g_hwnd_main);
}

void app_arrange_fields(int)
{
    if (ui_back_to_modeless_dialog())
        return;
    g_document_events.leave_tool_mode();
    if (dbs_has_table())
        dbs_open_field_window(g_hwnd_main);
    else
        app_refuse(txt::sie_muessen_erst_eine_datenbankserie);
}

void app_take_text_from_database(int)
{
    if (ui_back_to_modeless_dialog())
        return;
    g_document_events.leave_tool_mode();
    if (dbs_has_table() || dbs_open_database(g_hwnd_main))
        dbs_open_value_window(g_hwnd_main);
}

void app_manage_series(int)
{
    if (!is_table_free() || !app_confirm_discard())
        return;
    const bool finished = [] {
        const KeptDocument before;
        const UndoPause pause;  // its steps remain as well
        doc_reset_document();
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
