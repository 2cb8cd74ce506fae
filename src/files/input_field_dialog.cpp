#include <windows.h>

#include <commctrl.h>

#include <algorithm>

#include "canvas/label_change.h"
#include "database/table_size.h"
#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "files/file_manager.h"
#include "files/input_fields.h"
#include "kits/table/table.h"
#include "strings_main.h"
#include "ui/controls/input_fields.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/dialog_toolbar.h"
#include "ui/questions.h"

constexpr int id_save_names = 1000, id_take = 1002, id_large = 1003, id_small = 1004;
constexpr int name_column = 1, content_column = 2;

static constexpr ToolbarButton label_buttons[] = {
    {id_save_names, 0, 0}, {}, {id_large, 3, 3}, {id_small, 4, 4}, {id_help, 5, 5}};
static constexpr ToolbarButton sheet_buttons[] = {
    {id_save_names, 0, 0}, {}, {id_take, 2, 2}, {}, {id_large, 3, 3}, {id_small, 4, 4}, {id_help, 5, 5}};

static constexpr DialogLook look = {
    .title = txt::texteingabe_erzeugen, .help_page = "Texteingabefelder_anlegen.htm", .movie = "IM1001.SCM"};

struct FieldNaming {
    std::vector<int> chosen;  // elements, in the order in which the user has marked them
    bool alone;
    DialogToolbar toolbar = {};
    std::vector<std::string> names_before = {};
};

static HWND grid_of(HWND dialog) { return GetDlgItem(dialog, id_grid); }

// ---- The grid: only names can be edited, and the selected one always is.

static void edit_name(HWND grid, int row)
{
    SetFocus(grid);
    CKTBLClearSelection(grid);  // so that it changes
    CKTBLSetSelection(grid, {name_column, row, name_column, row});
}

static void on_selection(HWND grid)
{
    const auto blocks = CKTBLGetSelection(grid);
    if (blocks.empty() || GetFocus() != grid)
        return;
    const int row = blocks[0].top;
    if (blocks[0] == TableBlock{name_column, row, name_column, row})
        CKTBLStartEdit(grid, row, name_column, CKTBLGetText(grid, row, name_column));
    else if (blocks[0].left > name_column)
        edit_name(grid, row);
}

static LRESULT CALLBACK MyTabelleTextEingabeErzeugenProc(HWND grid, UINT message, WPARAM wparam, LPARAM lparam,
                                                         UINT_PTR, DWORD_PTR)
{
    if (message == table_edit_request && reinterpret_cast<const TableEdit*>(lparam)->column != name_column)
        return 0;
    const LRESULT result = DefSubclassProc(grid, message, wparam, lparam);
    if (message == table_selection_changed)
        on_selection(grid);
    if (message == table_edit_ended && GetFocus() == grid)
        if (const int row = reinterpret_cast<const TableEdit*>(lparam)->row; row < CKTBLGetRowCount(grid))
            edit_name(grid, row + 1);
    return result;
}

static void show_size(HWND grid)
{
    constexpr int widths_px[] = {0, 270, 370};
    dbs_size_grid(grid, widths_px);
}

static void fill_grid(HWND grid, const FieldNaming& naming)
{
    const int rows = static_cast<int>(naming.chosen.size());
    CKTBLSetFlags(grid, TableUse::edit);
    CKTBLSetSize(grid, rows, content_column);
    CKTBLSetText(grid, 0, name_column, ui_string(txt::bezeichnung_32617));
    CKTBLSetText(grid, 0, content_column, ui_string(txt::inhalt_32619));
    CKTBLModifyRectAttr(grid, {content_column, 0, content_column, rows}, {.background = RGB(254, 225, 224)});
    int row = 0;
    for (const int index : naming.chosen) {
        const ElementRecord& element = g_open.document.elements()[index];
        CKTBLSetText(grid, ++row, content_column, doc_content(element));
        if (element.has_second_text() && !naming.alone)
            CKTBLSetText(grid, row, name_column, element.input_name());
    }
    show_size(grid);
}

// ---- The dialog

static std::vector<std::string> typed_names(HWND grid)
{
    CKTBLEndEdit(grid, true);
    std::vector<std::string> names;
    for (int row = 1; row <= CKTBLGetRowCount(grid); ++row)
        names.push_back(CKTBLGetText(grid, row, name_column));
    return names;
}

// False: the user has to mend a name first.
static bool take_names(HWND dialog, const FieldNaming& naming)
{
    HWND grid = grid_of(dialog);
    const std::vector<std::string> names = typed_names(grid);
    if (const auto fault = fill_check_field_names(names)) {
        ui_message(dialog, fault->message);
        edit_name(grid, fault->row + 1);
        return false;
    }
    change_label(
        [&](Document& document) { fill_name_input_fields(document.elements(), naming.chosen, names, naming.alone); });
    return true;
}

static void set_up(HWND dialog)
{
    auto& naming = dialog_record<FieldNaming>(dialog);
    HWND grid = grid_of(dialog);
    const Elements& elements = g_open.document.elements();
    const auto pictures = std::ranges::count_if(naming.chosen, [&](int i) { return elements[i].is_picture(); });
    ui_set_text(dialog, id_input_pictures, fill_in(txt::bilder_prozent_d, {std::to_string(pictures)}));
    naming.toolbar = ui_add_toolbar(dialog, MAKEINTRESOURCEA(407), txt::speichern_drucken_uebernehmen,
                                    g_open.sheet_view ? std::span<const ToolbarButton>(sheet_buttons) : label_buttons);
    fill_grid(grid, naming);
    naming.names_before = typed_names(grid);
    SetWindowSubclass(grid, MyTabelleTextEingabeErzeugenProc, 1, 0);
    edit_name(grid, 1);
}

static void on_command(HWND dialog, int control, int)
{
    const auto& naming = dialog_record<FieldNaming>(dialog);
    switch (control) {
    case id_save_names:
        if (take_names(dialog, naming))
            file_save_manager(dialog, g_open.sheet_view ? kind_sheet_template : kind_label_template);
        return;
    case id_take:
        if (take_names(dialog, naming))
            EndDialog(dialog, IDOK);
        return;
    case id_large:
    case id_small:
        dbs_set_large_cells(control == id_large);
        return show_size(grid_of(dialog));
    case IDCANCEL:  // Escape: there is no such button
    case id_input_close:
        if (typed_names(grid_of(dialog)) == naming.names_before || ui_may_drop_entries(dialog))
            EndDialog(dialog, IDCANCEL);
    }
}

void fill_show_create_fields_dialog(HWND owner, const std::vector<int>& chosen, bool alone)
{
    FieldNaming naming = {chosen, alone};
    run_dialog(owner, "EingabeErzeugen", dialog_procedure<look, set_up, on_command>, &naming);
}
