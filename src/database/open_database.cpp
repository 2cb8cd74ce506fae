#include "database/open_database.h"

#include <dlgs.h>

#include <algorithm>

#include "canvas/label_change.h"
#include "canvas/selecting.h"
#include "database/broken_text.h"
#include "database/create_table_dialog.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "doc/document_operations.h"
#include "doc/named_files.h"
#include "doc/open_document.h"
#include "doc/replace_document.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "ui/controls/database.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_dialog.h"
#include "ui/file_errors.h"
#include "ui/list_rows.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

bool dbs_has_table_ending(const std::string& path)
{
    return std::ranges::any_of(dbs_source_kinds(),
                               [&](const SourceKind& kind) { return ui_is_of_kind(path, kind.pattern); });
}

// The user may have typed a name that does not belong to the kind shown.
static int16_t kind_of_file(const std::string& path, int shown_kind)
{
    const auto kinds = dbs_source_kinds();
    const auto is_of = [&](const SourceKind& kind) { return ui_is_of_kind(path, kind.pattern); };
    const auto kind = is_of(kinds[shown_kind - 1]) ? kinds.end() : std::ranges::find_if(kinds, is_of);
    return static_cast<int16_t>(kind == kinds.end() ? shown_kind : kind - kinds.begin() + 1);
}

// ---- The table of a file that has several

constexpr DialogLook table_choice_look = {.position_key = "DBTabelleDialog",
                                          .banner = txt::tabelle_auswaehlen,
                                          .help_page = "DB_Tabelle_auswählen.htm",
                                          .movie = "IM0803.SCM"};

struct TableChoice {
    std::vector<std::string> tables;
    DatabaseLink& link;
    bool lacked_names = false;  // the table shown last, by its first rows
};

static int chosen_table(HWND dialog) { return ui_chosen_row(GetDlgItem(dialog, id_database_tables)); }

static int chosen_heading(HWND dialog)
{
    if (!ui_is_checked(dialog, id_names_in_first_row))
        return 0;
    return ui_chosen_number(GetDlgItem(dialog, id_heading_row)).value_or(1);
}

static void take_table(HWND dialog)
{
    const auto& [tables, link, lacked_names] = dialog_record<TableChoice>(dialog);
    const int chosen = chosen_table(dialog);
    if (chosen < 0)
        return;
    link.table = tables[chosen];
    link.table_pick = dbs_pick_table(chosen, chosen_heading(dialog));
    EndDialog(dialog, IDOK);
}

static bool may_have_titles(const DatabaseLink& link)
{
    return link.source_kind >= excel8_kind && link.source_kind <= excel3_kind;
}

// The user sees the beginning of the table and which row seems to name the fields.
static void show_first_rows(HWND dialog)
{
    auto& [tables, link, lacked_names] = dialog_record<TableChoice>(dialog);
    HWND list = GetDlgItem(dialog, id_heading_row);
    ui_clear_rows(list);
    const int chosen = chosen_table(dialog);
    if (chosen < 0 || !may_have_titles(link))
        return;
    const WaitCursor wait;
    const auto rows = Tablora_first_rows(link.path, tables[chosen]);
    const int heading = likely_heading_row(rows);
    if (heading == 0 || lacked_names) {
        ui_set_checked(dialog, id_names_in_first_row, heading > 0);
        ui_enable(dialog, id_heading_row, heading > 0);
    }
    lacked_names = heading == 0;
    for (int row = 0; row < std::min(static_cast<int>(rows.size()), last_heading_row); ++row) {
        std::string cells;
        for (const std::string& cell : rows[row])
            if (!cell.empty())
                cells += (cells.empty() ? "" : ", ") + dbs_on_one_line(cell);
        if (cells.empty())
            continue;
        const std::string line = std::to_string(row + 1) + ": " + cells;
        const int item = ui_add_row(list, line, row + 1);
        if (item == 0 || row + 1 == heading)
            ui_choose_row(list, item);
    }
}

static void set_up_choice(HWND dialog)
{
    const auto& [tables, link, lacked_names] = dialog_record<TableChoice>(dialog);
    ui_list_rows(GetDlgItem(dialog, id_database_tables), tables);
    ui_choose_row(GetDlgItem(dialog, id_database_tables), 0);
    ui_set_checked(dialog, id_names_in_first_row, dbs_heading_row(link) > 0);
    ui_enable(dialog, id_names_in_first_row, may_have_titles(link));
    ui_enable(dialog, id_heading_row, may_have_titles(link) && dbs_heading_row(link) > 0);
    show_first_rows(dialog);
}

static void on_choice_command(HWND dialog, int control, int notice)
{
    if (control == id_names_in_first_row)
        ui_enable(dialog, id_heading_row, ui_is_checked(dialog, id_names_in_first_row));
    else if (control == id_database_tables && notice == LBN_SELCHANGE)
        show_first_rows(dialog);
    else if (control == IDOK || (control == id_database_tables && notice == LBN_DBLCLK))
        take_table(dialog);
    else if (control == IDCANCEL)
        EndDialog(dialog, IDCANCEL);
}

// ---- The link of the open label

static bool choose_table(HWND owner, DatabaseLink& link, std::vector<std::string> tables)
{
    TableChoice choice = {std::move(tables), link};
    const auto procedure = dialog_procedure<table_choice_look, set_up_choice, on_choice_command>;
    return run_dialog(owner, "TABLE_SELECT1", procedure, &choice) == IDOK;
}

// Of a file that can hold several
static std::vector<std::string> tables_of(const DatabaseLink& link)
{
    return dbs_is_dbase(link) ? std::vector<std::string>() : Tablora_gettabelle(link.path);
}

static bool is_gone_from_its_file(const DatabaseLink& link)
{
    const std::vector<std::string> tables = tables_of(link);
    return !tables.empty() && !std::ranges::count(tables, link.table);
}

bool dbs_choose_other_table(HWND owner, DatabaseLink& link)
{
    if (link.path.empty() || dbs_is_dbase(link) || dbs_read_table(link) || !is_gone_from_its_file(link))
        return true;
    ui_error(owner, fill_in(txt::die_tabelle_gibt_es_in, {link.table}));
    if (!choose_table(owner, link, tables_of(link)))
        return false;
    if (&link == &g_open.document.database)
        doc_set_modified(true);
    return true;
}

static bool find_table(HWND owner, DatabaseLink& link)
{
    if (const std::vector<std::string> tables = tables_of(link); !tables.empty())
        return choose_table(owner, link, tables);
    const bool readable = dbs_is_dbase(link) && dbf_test_auf_dbf(link.path) > 0;
    if (!readable)
        dbs_tell_unreadable(owner, link.path);
    return readable;
}

// Where the new table has the columns of the label, its fields stay as they are. Else the user decides whether they do;
// nothing is changed when he cancels.
static bool take_fields_along(HWND owner, std::optional<LabelChange>& change, const DatabaseLink& link)
{
    change.emplace();
    const std::vector<std::string> missing = dbs_move_fields(g_open.document, dbs_field_names(link));
    if (missing.empty())
        return true;
    const std::string question = ui_string(txt::diese_felder_gibt_es_in) + ui_list_names(missing) + "\n\n" +
                                 ui_string(txt::soll_der_aufkleber_bleiben);
    const Answer answer = ui_ask_yes_no_cancel(owner, question, txt::datenbank_oeffnen_24400);
    if (answer == Answer::yes)
        return true;
    change.reset();
    return answer == Answer::no && doc_start_afresh();
}

static bool connect(HWND owner, const std::string& path, int16_t source_kind)
{
    DatabaseLink link;
    link.path = path;
    link.source_kind = source_kind;
    if (!find_table(owner, link))
        return false;
    Document& document = g_open.document;
    std::optional<LabelChange> change;
    if (dbs_is_same_table(link, document.database))
        link.index_tag = document.database.index_tag;
    else if (doc_has_table_values(document) && !take_fields_along(owner, change, link))
        return false;
    dbs_tell_shortcomings(owner, link);
    document.database = std::move(link);
    dbs_find_fields(document);
    if (change)
        change->keep();
    canvas_select({});  // the status bar tells what comes next
    return true;
}

// ---- The file

constexpr DialogLook open_look = {
    .position_key = "LoadDBDialog", .help_page = "Datenbank_öffnen.htm", .movie = "IM0803.SCM"};

static void create_from_page(HWND page)
{
    HWND dialog = GetParent(page);
    const auto path = dbs_show_create_dialog(dialog);
    if (!path)
        return;
    const int name_field = GetDlgItem(dialog, cmb13) ? cmb13 : edt1;
    ui_set_file_dialog_text(dialog, name_field, *path);
    ui_focus(dialog, name_field);  // so that Enter opens the new table
}

static UINT_PTR CALLBACK DatabaseOpenHookProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (!ui_begin_file_page(page, message, lparam))
        return FALSE;
    if (auto done = dialog_look(page, open_look, message, wparam, lparam))
        return *done;
    if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lparam)->code == CDN_INITDONE)
        ui_name_file_dialog(page, txt::oeffnen_32849, txt::dateiformat);
    if (message == WM_COMMAND && LOWORD(wparam) == id_create)
        create_from_page(page);
    return FALSE;
}

bool dbs_open_database(HWND owner, bool for_series)
{
    FileChoice choice;
    choice.title = ui_string(txt::datenbank_oeffnen_24400);
    if (for_series)
        choice.title = ui_string(txt::datenbankserie_erstellen) + " - " + choice.title;
    std::string all;
    for (const auto& [name, pattern] : dbs_source_kinds()) {
        choice.filter += std::string(name) + "|" + pattern + "|";
        all += (all.empty() ? "" : ";") + std::string(pattern);
    }
    choice.filter += ui_string(txt::alle_tabellen) + "|" + all + "|";
    const int all_kinds = static_cast<int>(dbs_source_kinds().size()) + 1;
    choice.filter_index = all_kinds;  // few know what their table is called
    choice.folder = folders.data, choice.last_folder = "Tablora";
    choice.dialog = "LOAD_DB_DLG32";
    choice.procedure = DatabaseOpenHookProc;
    choice.record = &choice;  // none is needed, but without one the page shows nothing

    const auto path = ui_choose_open_file(owner, choice);
    const int shown_kind = choice.filter_index < all_kinds ? choice.filter_index : dbase3_kind;
    return path && connect(owner, *path, kind_of_file(*path, shown_kind));
}

bool dbs_create_database(HWND owner)
{
    const auto path = dbs_show_create_dialog(owner);
    return path && connect(owner, *path, dbase3_kind);
}
