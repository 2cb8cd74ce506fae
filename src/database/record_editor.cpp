#include "database/record_editor.h"

#include <commctrl.h>

#include <algorithm>
#include <iterator>
#include <ranges>
#include <vector>

#include "barcode/special_fields.h"
#include "database/data_source.h"
#include "database/picture_field_dialog.h"
#include "database/record_grid.h"
#include "database/record_search.h"
#include "database/table_backup.h"
#include "kits/table/table.h"
#include "kits/tables/tables.h"
#include "strings_main.h"
#include "ui/controls/database.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

constexpr DialogLook look = {.position_key = "DBDatabeabeitenDialog",
                             .title = txt::datensatz_bearbeiten,
                             .banner = txt::datensatz_bearbeiten,
                             .help_page = "Datensatz_bearbeiten.htm",
                             .movie = "IM080405.SCM"};

struct RecordEditor {
    int record;               // that is shown, or shall be first
    DatabaseLink table = {};  // knows which of its fields show pictures
    std::vector<DbFieldEntry> fields = {};
    std::vector<std::string> stored = {};  // its texts when it was shown; none = it is not in the table yet
    bool changed = false;                  // what the grid shows is not in the table yet
    std::string refused = {};              // what the user typed and goes on with in `edit_again`
    bool backup_offered = false;           // once, before the first of many records is deleted
};

// To the grid
constexpr UINT edit_again = WM_APP;  // with the row in wParam
constexpr UINT store_and_go_on = WM_APP + 1;

static HWND grid_of(HWND dialog) { return GetDlgItem(dialog, id_grid); }

static bool has_other_columns(const RecordEditor& editor, const std::vector<DbFieldEntry>& fields)
{
    return !std::ranges::equal(fields, editor.fields, {}, &DbFieldEntry::name, &DbFieldEntry::name);
}

// While the table is away, as when its stick was pulled out, what is shown stays.
static void show_record(HWND dialog, int record)
{
    auto& editor = dialog_record<RecordEditor>(dialog);
    const std::vector<DbFieldEntry> fields = dbf_get_fields(editor.table.path);
    if (fields.empty()) {
        dbs_show_record_number(dialog, editor.record);
        return dbs_tell_unreadable(dialog, editor.table.path);
    }
    if (has_other_columns(editor, fields)) {
        editor.fields = fields;
        dbs_read_fields(editor.table);
        dbs_begin_record_grid(grid_of(dialog), dbs_field_names(editor.table));
    }
    editor.record = record;
    editor.stored = dbf_get_record(editor.table.path, record);
    editor.changed = false;
    dbs_show_record_in_grid(grid_of(dialog), editor.stored);
    dbs_show_record_number(dialog, record);
}

// The same record, or the last one when there are fewer by now
static void show_record_again(HWND dialog)
{
    const auto& editor = dialog_record<RecordEditor>(dialog);
    show_record(dialog, std::clamp(editor.record, 1, std::max(dbf_get_anz_records(editor.table.path), 1)));
}

// Records are known by their numbers only. This one has a lower one when a colleague has deleted one before it.
static void find_record_again(RecordEditor& editor)
{
    const auto rows = dbf_get_rows(editor.table.path);
    if (!rows)
        return;
    const auto backwards = rows->records | std::views::take(editor.record) | std::views::reverse;
    if (const auto found = std::ranges::find(backwards, editor.stored); found != backwards.end())
        editor.record = static_cast<int>(backwards.end() - found);
}

static bool is_changed_by_others(const RecordEditor& editor)
{
    return dbf_test_auf_dbf(editor.table.path) > 0 &&
           (has_other_columns(editor, dbf_get_fields(editor.table.path)) ||
            (!editor.stored.empty() && dbf_get_record(editor.table.path, editor.record) != editor.stored));
}

static int write_record(RecordEditor& editor, const std::vector<std::string>& texts)  // 0 = refused
{
    const WaitCursor wait;
    if (has_other_columns(editor, dbf_get_fields(editor.table.path)))
        return 0;
    if (editor.stored.empty())
        return dbf_append_record(editor.table.path, texts);
    find_record_again(editor);
    return dbf_put_record(editor.table.path, editor.record, texts, editor.stored) ? editor.record : 0;
}

// The table has refused what was typed. That stays in the fields until the user decides, and what a colleague has
// written is not replaced.
static bool becomes_new_record(HWND dialog)
{
    auto& editor = dialog_record<RecordEditor>(dialog);
    if (!is_changed_by_others(editor))
        return ui_tell_save_error(dialog, editor.table.path), false;
    if (has_other_columns(editor, dbf_get_fields(editor.table.path)))
        return ui_error(dialog, txt::die_datenbank_wurde_inzwischen_geaendert), false;
    if (!ui_ask_yes_no(dialog, txt::moechten_sie_ihre_eingaben_als, txt::datensatz_bearbeiten))
        return false;
    editor.stored.clear();
    return true;
}

static bool store_record(HWND dialog)
{
    auto& editor = dialog_record<RecordEditor>(dialog);
    CKTBLEndEdit(grid_of(dialog), true);
    if (!editor.changed)
        return true;
    std::vector<std::string> texts;
    for (int row = 1; row <= static_cast<int>(editor.fields.size()); ++row)
        texts.push_back(CKTBLGetText(grid_of(dialog), row, record_value_column));
    if (editor.stored.empty() && std::ranges::all_of(texts, &std::string::empty))
        return true;
    int record = 0;
    while ((record = write_record(editor, texts)) == 0)
        if (!becomes_new_record(dialog))
            return false;
    show_record(dialog, record);
    return true;
}

// Before another record is shown. False: the user stays with this one.
static bool may_leave_record(HWND dialog)
{
    auto& editor = dialog_record<RecordEditor>(dialog);
    CKTBLEndEdit(grid_of(dialog), true);
    if (!editor.changed)
        return true;
    const Answer answer = ui_ask_yes_no_cancel(dialog, txt::moechten_sie_abspeichern, txt::datensatz_bearbeiten);
    return answer == Answer::no || (answer == Answer::yes && store_record(dialog));
}

static void select_value(HWND grid, int row)
{
    CKTBLSetSelection(grid, {record_value_column, row, record_value_column, row});
}

// It comes into the table with its first value.
static void begin_new_record(HWND dialog)
{
    show_record(dialog, dbf_get_anz_records(dialog_record<RecordEditor>(dialog).table.path) + 1);
    select_value(grid_of(dialog), 1);
    SetFocus(grid_of(dialog));
}

static void delete_record(HWND dialog)
{
    auto& editor = dialog_record<RecordEditor>(dialog);
    if (editor.stored.empty())
        return show_record_again(dialog);
    if (!ui_may_be_lost(dialog, txt::moechten_sie_wirklich_loeschen_11010, txt::datensatz_bearbeiten) ||
        !(editor.backup_offered || dbs_offer_backup_copy(dialog, editor.table.path)))
        return;
    editor.backup_offered = true;
    const bool deleted = [&] {
        const WaitCursor wait;
        find_record_again(editor);
        return dbf_delete_record(editor.table.path, editor.record, editor.stored);
    }();
    if (!deleted && !is_changed_by_others(editor))
        return ui_tell_save_error(dialog, editor.table.path);
    if (!deleted)
        ui_error(dialog, txt::dieser_datensatz_wurde_inzwischen_an);
    show_record_again(dialog);
}

// ---- The grid

static bool is_longer(const std::string& text, int length) { return static_cast<int>(text.size()) > length; }

// A field of texts that is too short becomes longer if the user wants it. Otherwise what he typed is cut, but not the
// name of a picture, which would be of no use without its end. False: the table cannot be changed now.
static bool make_room(HWND dialog, TableEdit& edit, const std::string& before)
{
    auto& editor = dialog_record<RecordEditor>(dialog);
    DbFieldEntry& field = editor.fields.at(edit.row - 1);
    if (field.type != 'C')
        return true;
    if (const int most = std::max(field.length, longest_dbase_text); is_longer(edit.text, most)) {
        edit.text.resize(most);
        ui_message(dialog, fill_in(txt::text_ist_zu_lang_fuer_das_feld, {std::to_string(most)}));
    }
    if (!is_longer(edit.text, field.length))
        return true;
    const std::string question = fill_in(txt::feld_hat_nur_platz_fuer, {field.name, std::to_string(field.length)});
    const bool is_wanted = ui_ask_yes_no(dialog, question, txt::datensatz_bearbeiten);
    const WaitCursor wait;
    if (is_wanted && dbf_widen_field(editor.table.path, field.name, edit.text)) {
        field.length = static_cast<int>(edit.text.size());
        return true;
    }
    edit.text = dbs_is_picture_field(field.name) ? before : edit.text.substr(0, field.length);
    if (is_wanted)
        ui_tell_save_error(dialog, editor.table.path);
    return !is_wanted;
}

// False: refused, but the field can hold something else, or the same later.
static bool take_text(HWND dialog, TableEdit& edit)
{
    auto& editor = dialog_record<RecordEditor>(dialog);
    const std::string before = CKTBLGetText(grid_of(dialog), edit.row, edit.column);
    const DbFieldEntry& field = editor.fields.at(edit.row - 1);
    const bool has_room = make_room(dialog, edit, before);
    if (edit.text == before)
        return has_room;
    const bool is_away = dbf_test_auf_dbf(editor.table.path) == 0;  // then saving tells what it does not take
    if (is_away || dbf_takes_text(editor.table.path, edit.row - 1, edit.text)) {
        editor.changed = true;
        return has_room;
    }
    edit.text = before;
    ui_error(dialog, fill_in(txt::diesen_wert_kann_das_feld, {field.name}));
    return field.type == 'M';
}

// Many records are typed one after the other: Enter in the last field of a new one stores it and begins the next.
static void end_value(HWND dialog, TableEdit& edit)
{
    auto& editor = dialog_record<RecordEditor>(dialog);
    const bool is_confirmed = GetFocus() == grid_of(dialog);
    const std::string typed = edit.text;
    if (!take_text(dialog, edit) && is_confirmed) {
        editor.refused = typed;
        PostMessageA(grid_of(dialog), edit_again, static_cast<WPARAM>(edit.row), 0);
    }
    if (!is_confirmed || edit.text != typed || !editor.stored.empty() || edit.row < std::ssize(editor.fields))
        return;
    PostMessageA(grid_of(dialog), store_and_go_on, 0, 0);
}

static bool is_picture_row(HWND dialog, int row)
{
    return dbs_is_picture_field(dialog_record<RecordEditor>(dialog).table.field_name(row - 1));
}

static void put_picture(HWND dialog, int row, const std::string& path)
{
    TableEdit edit = {row, record_value_column, path};
    take_text(dialog, edit);
    CKTBLSetText(grid_of(dialog), row, record_value_column, edit.text);
}

static void choose_picture(HWND dialog, int row)
{
    const std::string& table = dialog_record<RecordEditor>(dialog).table.path;
    const auto path = dbs_show_picture_dialog(dialog, CKTBLGetText(grid_of(dialog), row, record_value_column), table);
    if (path && is_longer(*path, longest_dbase_text))
        ui_error(dialog, ui_string(txt::der_name_der_bilddatei_ist) + "\n" + *path);
    else if (path)
        put_picture(dialog, row, *path);
}

// Only values can be edited; those of picture fields in a dialog of their own.
static LRESULT CALLBACK MyTabelleBearbeitenProc(HWND grid, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR,
                                                DWORD_PTR)
{
    HWND dialog = GetParent(grid);
    if (message == table_edit_request) {
        const auto& edit = *reinterpret_cast<TableEdit*>(lparam);
        if (edit.column != record_value_column)
            return 0;
        if (is_picture_row(dialog, edit.row)) {
            // Without a text when the user presses Delete
            const bool is_emptied = edit.text.empty() && !CKTBLGetText(grid, edit.row, edit.column).empty();
            return is_emptied ? put_picture(dialog, edit.row, "") : choose_picture(dialog, edit.row), 0;
        }
    }
    if (message == edit_again)
        CKTBLStartEdit(grid, static_cast<int>(wparam), record_value_column,
                       dialog_record<RecordEditor>(dialog).refused);
    if (message == store_and_go_on && store_record(dialog))
        begin_new_record(dialog);
    if (message == table_edit_ended)
        end_value(dialog, *reinterpret_cast<TableEdit*>(lparam));
    if (message == table_selection_changed)
        if (const auto blocks = CKTBLGetSelection(grid); blocks.size() == 1 && blocks[0].right < record_value_column)
            select_value(grid, blocks[0].top);
    return DefSubclassProc(grid, message, wparam, lparam);
}

// ---- The dialog

static void set_up(HWND dialog)
{
    const auto& editor = dialog_record<RecordEditor>(dialog);
    ui_set_text(dialog, id_path, editor.table.path);
    HWND grid = grid_of(dialog);
    CKTBLSetFlags(grid, TableUse::edit);
    SetWindowSubclass(grid, MyTabelleBearbeitenProc, 1, 0);
    const int count = dbf_get_anz_records(editor.table.path);
    if (count == 0)
        return begin_new_record(dialog);
    show_record(dialog, std::clamp(editor.record, 1, count));
    select_value(grid, 1);
    SetFocus(grid);
}

static void on_command(HWND dialog, int control, int notice)
{
    const auto& editor = dialog_record<RecordEditor>(dialog);
    const int count = dbf_get_anz_records(editor.table.path);
    if (const auto next = dbs_next_record(dialog, control, notice, editor.record, count)) {
        if (may_leave_record(dialog))
            return show_record(dialog, *next);
        return dbs_show_record_number(dialog, editor.record);  // he may have typed another one
    }
    switch (control) {
    case IDOK:  // Enter, which the grid leaves to the dialog when its last field is not being edited
        if (GetFocus() == grid_of(dialog) && editor.stored.empty())
            SendMessageA(grid_of(dialog), store_and_go_on, 0, 0);
        return;
    case id_search:
        if (may_leave_record(dialog))
            if (const auto found = dbs_show_search_dialog(dialog, dbf_get_rows(editor.table.path)))
                show_record(dialog, *found);
        return;
    case id_save:
        store_record(dialog);
        return;
    case id_new:
        if (may_leave_record(dialog))
            begin_new_record(dialog);
        return;
    case id_record_delete:
        return delete_record(dialog);
    case id_record_close:
    case IDCANCEL:
        if (may_leave_record(dialog))
            EndDialog(dialog, IDCANCEL);
    }
}

void dbs_show_record_edit_dialog(HWND owner, const std::string& table_path, int record)
{
    RecordEditor editor = {.record = record};
    editor.table.path = table_path;
    run_dialog(owner, "DB_DATENSATZ_BEARBEITEN", dialog_procedure<look, set_up, on_command>, &editor);
}
