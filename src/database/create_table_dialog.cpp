#include "database/create_table_dialog.h"

#include <commctrl.h>

#include <algorithm>
#include <vector>

#include "database/new_field.h"
#include "database/table_size.h"
#include "kits/table/table.h"
#include "kits/tables/tables.h"
#include "strings_main.h"
#include "support/folders.h"
#include "ui/controls/database.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_dialog.h"
#include "ui/file_errors.h"
#include "ui/questions.h"

constexpr size_t most_fields = 128;

constexpr DialogControl controls[] = {{id_small_cells, 0, "BT_blind"}, {id_large_cells, 0, "BT_blind1"}};
constexpr DialogLook look = {.position_key = "DBerstellenDialog",
                             .title = txt::datenbank_erstellen_21000,
                             .banner = txt::datenbank_erstellen_21000,
                             .help_page = "Datenbank_erstellen.htm",
                             .movie = "IM0802.SCM",
                             .controls = controls};

struct NewTable {
    std::vector<NewField> fields;
    std::string path;  // once it is saved
};

static void show_size(HWND grid)
{
    constexpr int small_px[] = {20, 100, 45, 45}, large_px[] = {25, 145, 65, 65};
    dbs_size_grid(grid, dbs_has_large_cells() ? large_px : small_px);
}

// The next field can be described: what the boxes showed is in the list, or the user has deleted it.
static void show_fields(HWND dialog)
{
    HWND grid = GetDlgItem(dialog, id_new_table_grid);
    const auto& fields = dialog_record<NewTable>(dialog).fields;
    CKTBLSetSize(grid, static_cast<int>(fields.size()), 3);
    int row = 0;
    for (const NewField& field : fields) {
        CKTBLSetText(grid, ++row, 1, field.name);
        CKTBLSetText(grid, row, 2, std::string(1, field.letter));
        CKTBLSetText(grid, row, 3, std::to_string(field.length));
    }
    show_size(grid);
    dbs_clear_new_field(dialog);
}

static std::optional<size_t> selected_field(HWND dialog)
{
    const std::vector<int> rows = CKTBLGetSelectedRows(GetDlgItem(dialog, id_new_table_grid));
    const bool is_field =
        rows.size() == 1 && rows[0] <= static_cast<int>(dialog_record<NewTable>(dialog).fields.size());
    return is_field ? std::optional<size_t>(rows[0] - 1) : std::nullopt;
}

// The selected row is ready to be changed.
static LRESULT CALLBACK MyTabelleErstProc(HWND grid, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    HWND dialog = GetParent(grid);
    if (message == table_selection_changed)
        if (const auto field = selected_field(dialog))
            dbs_show_new_field(dialog, dialog_record<NewTable>(dialog).fields[*field]);
    return DefSubclassProc(grid, message, wparam, lparam);
}

static void set_up(HWND dialog)
{
    HWND grid = GetDlgItem(dialog, id_new_table_grid);
    CKTBLSetSize(grid, 0, 3);
    int column = 0;
    for (const int title : {txt::feldname, txt::typ_32958, txt::groesse_1441})
        CKTBLSetText(grid, 0, ++column, ui_string(title));
    SetWindowSubclass(grid, MyTabelleErstProc, 1, 0);
    SendMessageA(dialog, DM_SETDEFID, id_new_table_add, 0);
    ui_add_tooltip(dialog, id_small_cells, txt::kleine_schrift);
    ui_add_tooltip(dialog, id_large_cells, txt::grosse_schrift);
    show_size(grid);
    dbs_begin_new_field(dialog);
}

// The place is that of a field that is there, or the end. False: the user has to mend what he typed.
static bool put_field(HWND dialog, size_t place)
{
    auto& fields = dialog_record<NewTable>(dialog).fields;
    std::vector<std::string> other_names;
    for (size_t other = 0; other < fields.size(); ++other)
        if (other != place)
            other_names.push_back(fields[other].name);
    const auto field = place < most_fields ? dbs_read_new_field(dialog, other_names) : std::nullopt;
    if (!field)
        return false;
    fields.resize(std::max(fields.size(), place + 1));
    fields[place] = *field;
    show_fields(dialog);
    return true;
}

// What stands in the boxes is easily forgotten: the last field, or another size for one that is in the list.
static bool put_what_is_left(HWND dialog)
{
    const auto& fields = dialog_record<NewTable>(dialog).fields;
    const std::string name = ui_get_text(dialog, id_field_name);
    return name.empty() || put_field(dialog, std::ranges::find(fields, name, &NewField::name) - fields.begin());
}

static void save(HWND dialog)
{
    static constexpr DialogLook save_look = {
        .position_key = "SaveDBDialog", .help_page = "Datenbank_speichern.htm", .movie = "IM0802.SCM"};
    auto& table = dialog_record<NewTable>(dialog);
    if (!put_what_is_left(dialog))
        return;
    if (table.fields.empty())
        return ui_focus(dialog, id_field_name);
    FileChoice choice;
    choice.title = ui_string(txt::datenbank_speichern_unter);
    choice.filter = "dBase (*.dbf)|*.dbf|";
    choice.folder = folders.data, choice.last_folder = "Tablora";
    const auto path = ui_show_save_dialog(dialog, choice, save_look);
    if (!path)
        return;
    std::vector<DbFieldEntry> fields;
    for (const NewField& field : table.fields)
        fields.push_back({field.name, 'C', field.length});
    if (!dbf_createDB(*path, fields)) {
        ui_tell_save_error(dialog, *path);
        return;
    }
    table.path = *path;
    EndDialog(dialog, IDOK);
}

static void on_command(HWND dialog, int control, int notice)
{
    auto& fields = dialog_record<NewTable>(dialog).fields;
    const auto selected = selected_field(dialog);
    switch (control) {
    case id_field_type:
        if (notice == CBN_SELCHANGE)
            dbs_choose_field_type(dialog);
        return;
    case id_new_table_add:
        put_field(dialog, fields.size());
        return;
    case id_new_table_change:
        if (selected)
            put_field(dialog, *selected);
        return;
    case id_new_table_delete:
        if (!selected)
            return;
        fields.erase(fields.begin() + *selected);
        return show_fields(dialog);
    case id_delete_all:
        fields.clear();
        return show_fields(dialog);
    case id_small_cells:
    case id_large_cells:
        dbs_set_large_cells(control == id_large_cells);
        return show_size(GetDlgItem(dialog, id_new_table_grid));
    case id_save:
        return save(dialog);
    case IDCANCEL:
        if (fields.empty() || ui_may_drop_entries(dialog))
            EndDialog(dialog, IDCANCEL);
    }
}

std::optional<std::string> dbs_show_create_dialog(HWND owner)
{
    NewTable table;
    const auto procedure = dialog_procedure<look, set_up, on_command>;
    return run_dialog(owner, "DB_ERSTELLEN", procedure, &table) == IDOK ? std::optional(table.path) : std::nullopt;
}
