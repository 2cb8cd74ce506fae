#include "database/change_table_dialog.h"

#include <algorithm>

#include "database/data_source.h"
#include "database/new_field.h"
#include "database/record_grid.h"
#include "database/table_backup.h"
#include "kits/table/table.h"
#include "kits/tables/tables.h"
#include "strings_main.h"
#include "ui/controls/database.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/list_rows.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

// ---- A new field

constexpr DialogLook add_look = {.position_key = "DBaddFeldDialog",
                                 .title = txt::feld_hinzufuegen_32929,
                                 .banner = txt::feld_hinzufuegen_32929,
                                 .help_page = "Datenbank_ändern.htm",
                                 .movie = "IM080402.SCM"};

// Of all fields, or of those that do not become longer with the given size
static std::vector<std::string> present_names(HWND dialog, int length = 0)
{
    std::vector<std::string> names;
    for (const DbFieldEntry& field : dbf_get_fields(dialog_record<std::string>(dialog)))
        if (field.type != 'C' || field.length >= length)
            names.push_back(field.name);
    return names;
}

static void list_fields(HWND dialog) { ui_list_rows(GetDlgItem(dialog, id_present_fields), present_names(dialog)); }

static std::string question_before(HWND dialog, const std::string& name)
{
    const bool is_present = std::ranges::any_of(
        present_names(dialog), [&](const std::string& present) { return equal_ignoring_case(present, name); });
    return is_present ? fill_in(txt::feld_gibt_es_soll_es_laenger, {name})
                      : ui_string(txt::wollen_sie_das_feld_wirklich);
}

static void add_field(HWND dialog)
{
    const std::string& path = dialog_record<std::string>(dialog);
    const int length = atoi(ui_get_text(dialog, id_field_length).c_str());
    const auto field = dbs_read_new_field(dialog, present_names(dialog, length));
    if (!field || !ui_ask_yes_no(dialog, question_before(dialog, field->name), txt::feld_hinzufuegen_32929))
        return;
    const WaitCursor wait;
    if (!dbf_add_field(path, field->name, field->length)) {
        ui_tell_save_error(dialog, path);
        return;
    }
    list_fields(dialog);
    dbs_clear_new_field(dialog);
}

static void set_up_new_field(HWND dialog)
{
    SendMessageA(dialog, DM_SETDEFID, id_save, 0);
    list_fields(dialog);
    dbs_begin_new_field(dialog);
}

static void on_add_command(HWND dialog, int control, int notice)
{
    if (control == id_field_type && notice == CBN_SELCHANGE)
        dbs_choose_field_type(dialog);
    else if (control == id_save)
        add_field(dialog);
    else if (control == IDCANCEL)
        EndDialog(dialog, IDCANCEL);
}

// ---- The table

constexpr DialogLook look = {.position_key = "DBberabeitenDialog",
                             .banner = txt::datenbank_aendern,
                             .help_page = "Datenbank_ändern.htm",
                             .movie = "IM080402.SCM"};

static void show_table(HWND dialog)
{
    DatabaseLink table;
    table.path = dialog_record<std::string>(dialog);
    HWND grid = GetDlgItem(dialog, id_grid);
    dbs_begin_record_grid(grid, dbs_field_names(table));
    dbs_show_record_in_grid(grid, dbf_get_record(table.path, 1));
}

static void delete_field(HWND dialog)
{
    const std::string& path = dialog_record<std::string>(dialog);
    HWND grid = GetDlgItem(dialog, id_grid);
    if (!ui_may_be_lost(dialog, txt::andere_programme_koennen_durch_diese, txt::datenbank_aendern))
        return;
    if (CKTBLGetRowCount(grid) <= 1) {
        ui_message(dialog, txt::das_feld_kann_nicht_geloescht_werden, txt::datenbank_aendern, MB_OK | MB_ICONSTOP);
        return;
    }
    const std::vector<int> rows = CKTBLGetSelectedRows(grid);
    if (rows.size() != 1) {
        ui_message(dialog, txt::bitte_markieren_sie_ein_feld);
        return;
    }
    const std::string name = CKTBLGetText(grid, rows[0], 1);
    const std::string question = ui_string(txt::moechten_sie_wirklich_loeschen_11010) + "\n" + name;
    if (!ui_may_be_lost(dialog, question, txt::datenbank_aendern))
        return;
    const WaitCursor wait;
    if (!dbf_delete_field(path, name))
        ui_tell_save_error(dialog, path);
    show_table(dialog);
}

static void set_up(HWND dialog)
{
    ui_set_text(dialog, id_path, dialog_record<std::string>(dialog));
    show_table(dialog);
}

static void on_command(HWND dialog, int control, int)
{
    std::string& path = dialog_record<std::string>(dialog);
    switch (control) {
    case id_table_add:
        if (dbs_offer_backup_copy(dialog, path))
            run_dialog(dialog, "DB_ADD_FELD", dialog_procedure<add_look, set_up_new_field, on_add_command>, &path);
        return show_table(dialog);
    case id_table_delete:
        return delete_field(dialog);
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

void dbs_show_edit_dialog(HWND owner, const std::string& table_path)
{
    std::string path = table_path;
    run_dialog(owner, "DB_BEARBEITEN", dialog_procedure<look, set_up, on_command>, &path);
}
