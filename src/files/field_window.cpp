#include "files/field_window.h"

#include <algorithm>

#include "barcode/barcode_request.h"
#include "barcode/special_fields.h"
#include "canvas/canvas_state.h"
#include "canvas/drop.h"
#include "canvas/label_change.h"
#include "canvas/selecting.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "database/drag_list.h"
#include "database/field_layout.h"
#include "database/field_lines.h"
#include "database/fill_label.h"
#include "doc/label_file_kinds.h"
#include "files/document_files.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/command_numbers.h"
#include "ui/controls/database.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_dialog.h"
#include "ui/list_rows.h"
#include "ui/main_window.h"

constexpr DialogControl controls[] = {{id_fields_left, 0, "BT_D_LE"},
                                      {id_fields_right, 0, "BT_D_RE"},
                                      {id_fields_centre, 0, "BT_D_MITT"},
                                      {id_fill_frame, 0, "BT_ZOOM_RAHM"},
                                      {id_keep_proportions, 0, "BT_ZOOM_PROP"}};
constexpr DialogLook look = {.title = txt::datenbankserie_bearbeiten,
                             .help_page = "Seriengestaltung_bearbeiten.htm",
                             .movie = "IM080403.SCM",
                             .controls = controls};

static DatabaseLink shown_link;
static std::vector<std::string> shown_fields;  // of that table
static bool opened_for_series;

static ElementRecord element_of_row(int field)
{
    if (g_open.document.database.path.empty())  // the next label from the same table
        g_open.document.database = shown_link;
    dbs_find_fields(g_open.document);  // a text that was deleted no longer keeps its column from being a barcode
    ElementRecord element = canvas_new_db_field("|" + shown_fields[field], field);
    dbs_give_barcode_box(g_open.document, element);
    return element;
}

static bool is_article_number(const std::string& value) { return bc_is_proven(Symbology::ean13, value); }

// Whether the first record has such a value where only its text will be shown
static bool shows_as_text(const DatabaseLink& link, bool (*is_special)(const std::string&))
{
    const auto table = dbs_read_table(link);
    if (!table || table->records.empty())
        return false;
    const std::vector<std::string>& first = table->records.front();
    for (size_t column = 0; column < std::min(first.size(), table->fields.size()); ++column)
        if (!dbs_special_field(table->fields[column]) && is_special(first[column]))
            return true;
    return false;
}

// Another document may have been opened meanwhile, or another program has given the table a new column.
static void show_fields(HWND dialog)
{
    DatabaseLink& link = g_open.document.database;
    if (link.path.empty())
        return;
    const std::vector<std::string> names = dbs_field_names(link);
    if (shown_link == link && (names == shown_fields || names.empty()))
        return;
    dbs_find_fields(g_open.document);
    shown_link = link;
    shown_fields = dbs_field_names(link);
    ui_set_text(dialog, id_path, link.path);
    const bool has_pictures = shows_as_text(link, dbs_names_picture);
    ui_set_text(dialog, id_picture_hint, has_pictures ? ui_string(txt::bilder_zeigen_nur_felder_deren) : "");
    ui_show(dialog, id_barcode_hint, !has_pictures && shows_as_text(link, is_article_number));
    ui_list_rows(GetDlgItem(dialog, id_field_list), shown_fields);
}

// ---- The selected fields

struct LayoutButton {
    int control;
    bool (*change)(Document&, const std::vector<int>&);
    int refusal = 0;           // none: it beeps
    bool frees_marks = false;  // the next fields are marked anew
};
constexpr LayoutButton layout_buttons[] = {
    {id_fields_left, [](Document& d, const std::vector<int>& s) { return dbs_align(d, s, field_left); }},
    {id_fields_right, [](Document& d, const std::vector<int>& s) { return dbs_align(d, s, field_right); }},
    {id_fields_centre, dbs_centre_fields},
    {id_pair, dbs_pair_fields, txt::bitte_markieren_sie_genau_zwei, true},
    {id_unpair, dbs_free_fields, txt::bitte_markieren_sie_genau_zwei, true},
    {id_fill_frame, [](Document& d, const std::vector<int>& s) { return dbs_keep_proportions(d, s, false); },
     txt::rahmen_gilt_fuer_bilder},
    {id_keep_proportions, [](Document& d, const std::vector<int>& s) { return dbs_keep_proportions(d, s, true); },
     txt::rahmen_gilt_fuer_bilder}};

static void change_selected(HWND dialog, const LayoutButton& button)
{
    if (!change_label([&](Document& document) { return button.change(document, g_open.selection); })) {
        if (button.refusal)
            ui_error(dialog, button.refusal);
        else
            MessageBeep(0);
        return;
    }
    if (button.frees_marks)
        canvas_select({});
}

// ---- The file of the series

// A label that has a file stays in it, of whatever kind: a second one would be printed instead of it one day.
static bool save_series(HWND dialog)
{
    if (!g_open.path.empty()) {
        ui_run_command(command_save);
        return !g_open.modified;
    }
    static constexpr DialogLook save_look = {
        .position_key = "SaveDBDialog", .help_page = "Seriengestaltung_bearbeiten.htm", .movie = "IM080403.SCM"};
    FileChoice choice;
    choice.title = ui_string(txt::datenbankserie_speichern_unter);
    choice.filter = label_file_filter(std::array{kind_series});
    choice.folder = folders.data, choice.last_folder = "DMSSave";
    const auto path = ui_show_save_dialog(dialog, choice, save_look);
    return path && file_may_be_written_again(dialog, *path) && app_check_free_space(dialog, *path) &&
           file_save_document(*path);
}

// ---- The window

static void on_command(HWND dialog, int control, int)
{
    const auto button = std::ranges::find(layout_buttons, control, &LayoutButton::control);
    if (button != std::end(layout_buttons))
        return change_selected(dialog, *button);
    switch (control) {
    case id_save:
        if (save_series(dialog))
            DestroyWindow(dialog);
        return;
    case IDCANCEL:
        DestroyWindow(dialog);
        if (opened_for_series && g_open.path.empty() && !g_open.document.database.path.empty())
            save_series(g_hwnd_main);
    }
}

static void set_up(HWND dialog)
{
    if (opened_for_series)
        SetWindowTextA(dialog, ui_string(txt::datenbankserie_erstellen).c_str());
    dbs_let_drag(GetDlgItem(dialog, id_field_list), element_of_row);
    shown_link = {};
    show_fields(dialog);
}

static INT_PTR CALLBACK DbFelderDlgProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_ACTIVATE && LOWORD(wparam) != WA_INACTIVE) {
        show_fields(dialog);
        // A new label has no table: it takes this one with a field that is dragged there, or opens another at once.
        if (g_open.document.database.path.empty() && LOWORD(wparam) != WA_CLICKACTIVE)
            return DestroyWindow(dialog);
    }
    if (message == WM_DESTROY)
        SetFocus(g_canvas.canvas);
    return dialog_procedure<look, set_up, on_command>(dialog, message, wparam, lparam);
}

void dbs_open_field_window(HWND owner, bool for_series)
{
    opened_for_series = for_series;
    ui_open_modeless_dialog(owner, "DBFELDERDLG", DbFelderDlgProc, "DBFelderDialog");
}
