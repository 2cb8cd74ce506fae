#include "print_jobs/record_sheet.h"

#include <commctrl.h>

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "canvas/selecting.h"
#include "database/broken_text.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "database/fill_label.h"
#include "database/find_records.h"
#include "doc/open_document.h"
#include "print_jobs/chosen_records_page.h"
#include "print_jobs/found_again.h"
#include "strings_main.h"
#include "ui/controls/record_sheet.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/list_columns.h"
#include "ui/list_rows.h"
#include "ui/questions.h"
#include "ui/wait_cursor.h"

// Two pages: on the first the user selects records, on the second he prints them. The search for records is such a
// wizard of its own.
struct RecordSelection {
    RecordPage page;
    ChosenRecordsPage chosen;
    std::vector<int> last_found = {};  // by a search that found any: the next one may look among them
};

static constexpr const char* section = "DBPrint";
static constexpr DialogLook chosen_look = {
    .banner = txt::datenbank_422, .help_page = "DB_Drucken_auswahl.htm", .movie = "ID011325.SCM"};

static void keep_given(RecordSelection& selection)
{
    for (const ChosenRecord& record : selection.chosen.page.list.records)
        selection.page.table.given[record.record] = record;
}

static bool run_selection(HWND owner, SheetPage first_page, ShownTable& table)  // true: something was printed
{
    RecordSelection selection = {{table, {}, section}, {chosen_look, {table, {.for_print = true}, section}}};
    first_page.record = &selection;
    const SheetPage pages[] = {first_page,
                               dbs_chosen_records_page(selection.chosen, "#332", txt::datensaetze_auswaehlen_anzahl)};
    run_wizard(owner, first_page.title, pages);
    dbs_show_design(table.design);
    keep_given(selection);
    if (selection.chosen.printed)  // the next print is another one
        table.marked.clear(), table.given.clear();
    return selection.chosen.printed;
}

static void hand_on_selected(RecordSelection& selection)
{
    ShownTable& table = selection.page.table;
    keep_given(selection);
    table.marked = dbs_selected_records(selection.page.list);
    selection.chosen.records.clear();
    for (const int record : table.marked)
        selection.chosen.records.push_back(table.given.try_emplace(record, ChosenRecord{record}).first->second);
}

static INT_PTR on_notice(HWND page, RecordSelection& selection, const NMHDR& notice)
{
    if (notice.code == PSN_SETACTIVE) {
        wizard_offer(page, false, WizardStep::next);
        const HWND list = selection.page.list.window;
        if (ListView_GetSelectedCount(list) > 0)  // the user is back: without the focus he would hardly see it
            PostMessageA(page, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(list), TRUE);
    }
    if (notice.code != PSN_WIZNEXT)
        return FALSE;
    const bool any = dbs_something_selected(selection.page.list);
    if (any)
        hand_on_selected(selection);
    return sheet_answer(page, notice, any);
}

static void list_records(RecordList& list, const std::vector<int>& records, const std::vector<int>& marked)
{
    dbs_show_records(list, records, marked);
    if (const std::vector<int> rows = ui_selected_rows(list.window); !rows.empty())
        ListView_EnsureVisible(list.window, rows.front(), FALSE);  // else they might be printed unawares
}

static void list_all(const ShownTable& table, RecordList& list)
{
    list_records(list, dbs_all_records(*table.rows), table.marked);
}

// ---- The search

static constexpr DialogLook search_look = {
    .banner = txt::datenbank_422, .help_page = "DB_Drucken_suche.htm", .movie = "ID011325.SCM"};

static void enable_range(HWND page)
{
    for (const int control : {id_range_field, id_search_from, id_search_to})
        ui_enable(page, control, ui_is_checked(page, id_range));
}

static RecordSearch entered_search(HWND page)
{
    RecordSearch search;
    search.match_case = ui_is_checked(page, id_search_match_case);
    search.text = ui_get_text(page, id_search_text);
    if (!search.text.empty())
        search.field = ui_chosen_row(GetDlgItem(page, id_search_field));
    search.from = ui_get_text(page, id_search_from);
    search.to = ui_get_text(page, id_search_to);
    if (ui_is_checked(page, id_range) && !search.from.empty() && !search.to.empty())
        search.range_field = ui_chosen_row(GetDlgItem(page, id_range_field));
    return search;
}

// Who looks for "Bezirk 1" means only that one, but "Bezirk 10" begins with it. Empty where no field is just the text.
static std::string longer_than_meant(const TableRows& table, const RecordSearch& search, const std::vector<int>& found)
{
    bool is_whole = false;
    std::string longer;
    for (const int record : found) {
        const std::string value = trimmed(table.records[record - 1][search.field]);
        if (value.size() <= search.text.size())
            is_whole = true;
        else if (longer.empty())
            longer = value;
    }
    return is_whole ? longer : "";
}

// "4a", which a range to "4" leaves out and one to "4z" has. Among dates there is nothing like it.
static std::string just_behind_range(const TableRows& table, RecordSearch search, const std::vector<int>& among,
                                     const std::vector<int>& found)
{
    const ColumnValues column = dbs_column_values(table, search.range_field);
    if (search.from == search.to || column.has_dates() || column.date(search.to))
        return "";
    search.to += 'z';
    std::vector<int> behind;
    std::ranges::set_difference(dbs_find_records(table, search, among), found, std::back_inserter(behind));
    return behind.empty() ? "" : table.records[behind.back() - 1][search.range_field];
}

// The user would not see that they are missing. Of several reasons the first one is told.
static std::string missing_in_range(const TableRows& table, const RecordSearch& search, const std::vector<int>& among,
                                    const std::vector<int>& found)
{
    if (search.range_field < 0)
        return "";
    if (dbs_range_is_backwards(table, search))
        return ui_string(txt::von_liegt_hinter_bis);
    if (const std::string behind = just_behind_range(table, search, among, found); !behind.empty())
        return fill_in(txt::bereich_findet_erst, {search.to, dbs_on_one_line(behind)});
    const std::vector<int> doubtful = dbs_doubtful_records(table, search, among);
    if (doubtful.empty())
        return "";
    const std::string& first = table.records[doubtful[0] - 1][search.range_field];
    return fill_in(txt::ausgelassen_da_unklar, {std::to_string(doubtful.size()), dbs_on_one_line(first)});
}

struct ListedRecords {
    std::vector<int> records, marked;
};

// What is marked stays so where all of it is found. Who prints several sizes looks for one after the other, so the
// others may stay as well; a single one was only looked at. Nothing: the user would rather not search.
static std::optional<ListedRecords> records_to_show(HWND page, const RecordList& list, const std::vector<int>& found)
{
    std::vector<int> marked = dbs_selected_records(list);
    std::ranges::sort(marked);
    if (std::ranges::includes(found, marked))
        return ListedRecords{found, marked};
    const std::string question = fill_in(txt::markierte_in_der_liste_lassen, {std::to_string(marked.size())});
    const Answer stay = marked.size() < 2 ? Answer::no : ui_ask_yes_no_cancel(page, question, txt::suche, true);
    if (stay == Answer::cancel)
        return std::nullopt;
    if (stay == Answer::no)
        return ListedRecords{found, {}};
    std::vector<int> both;
    std::ranges::set_union(found, marked, std::back_inserter(both));
    return ListedRecords{both, both};
}

static void search_records(HWND page, RecordSelection& selection)
{
    const WaitCursor wait;
    RecordList& list = selection.page.list;
    const TableRows& table = *list.table;
    const std::vector<int> among = ui_is_checked(page, id_within) ? selection.last_found : dbs_all_records(table);
    const RecordSearch search = entered_search(page);
    const std::vector<int> found = dbs_find_records(table, search, among);
    const auto shown = records_to_show(page, list, found);
    if (!shown)
        return;
    list_records(list, shown->records, shown->marked);
    if (!shown->records.empty())
        selection.last_found = shown->records;

    const bool lacks_end = ui_is_checked(page, id_range) && search.from.empty() != search.to.empty();
    ui_show(page, id_range_needs_both, lacks_end);
    std::string hint = missing_in_range(table, search, among, found);
    if (const std::string longer = search.field >= 0 ? longer_than_meant(table, search, found) : "";
        hint.empty() && !longer.empty())
        hint = fill_in(txt::auch_gefunden, {dbs_on_one_line(longer), search.text, search.text});
    if (hint.empty() && search.field >= 0 && search.range_field >= 0)  // it may be left from the search before
        hint = fill_in(txt::es_gilt_auch_der_text, {search.text});
    if (hint.empty() && found.empty() && dbs_range_is_of_days(table, search))
        hint = ui_string(txt::tage_schreibt_man_so);
    ui_set_text(page, id_search_hint, hint);
    ui_show(page, id_search_hint, !lacks_end && !hint.empty());
    ui_show(page, id_only_beginnings, !lacks_end && hint.empty() && search.field >= 0 && found.empty());
    if (lacks_end)
        ui_focus(page, search.from.empty() ? id_search_from : id_search_to);
    else if (!found.empty())
        ui_focus(page, id_records);  // for the keys that select
}

// Enter in the fields of the search reaches the wizard as its button for the next page.
static bool is_describing_search(HWND page)
{
    constexpr int fields[] = {id_search_field, id_search_text, id_range_field, id_search_from, id_search_to};
    const HWND focus = GetFocus();
    return GetParent(focus) == page && std::ranges::count(fields, GetDlgCtrlID(focus));
}

static INT_PTR CALLBACK search_page_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& selection = dialog_record<RecordSelection>(page);
    RecordList& list = selection.page.list;
    if (auto done = dialog_look(page, search_look, message, wparam, lparam))
        return *done;
    if (auto done = dbs_record_page(page, selection.page, message, wparam, lparam))
        return *done;

    switch (message) {
    case WM_INITDIALOG:
        for (HWND fields : {GetDlgItem(page, id_search_field), GetDlgItem(page, id_range_field)}) {
            ui_list_rows(fields, list.table->fields);
            ui_choose_row(fields, list.first_field);
        }
        enable_range(page);
        selection.last_found = dbs_all_records(*list.table);
        list_all(selection.page.table, list);
        PostMessageA(page, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(GetDlgItem(page, id_search_text)), TRUE);
        return TRUE;
    case WM_NOTIFY: {
        const auto& notice = *reinterpret_cast<const NMHDR*>(lparam);
        if (notice.code != PSN_WIZNEXT || !is_describing_search(page))
            return on_notice(page, selection, notice);
        search_records(page, selection);
        return sheet_answer(page, notice, false);
    }
    case WM_COMMAND:
        if (wparam == id_range) {
            enable_range(page);
            if (ui_get_text(page, id_search_from).empty())  // most want it in the column that they have searched
                ui_choose_row(GetDlgItem(page, id_range_field), ui_chosen_row(GetDlgItem(page, id_search_field)));
        } else if (wparam == id_search)
            search_records(page, selection);
    }
    return FALSE;
}

// ---- All records

static constexpr DialogLook look = {
    .banner = txt::datenbank_422, .help_page = "DB_Drucken.htm", .movie = "ID011325.SCM"};

// What is marked here is so there as well, and what was chosen there but not printed is so here.
static void open_search(HWND page, RecordPage& record)
{
    ShownTable& table = record.table;
    table.marked = dbs_selected_records(record.list);
    if (run_selection(page, {"#333", txt::datensaetze_auswaehlen_suchen, search_page_proc}, table))
        PostMessageA(GetParent(page), PSM_PRESSBUTTON, PSBTN_CANCEL, 0);  // who has printed is done here as well
    dbs_show_as_chosen(page, record);
    list_all(table, record.list);
    ui_focus(page, id_records);  // without it what is marked is hardly seen
}

static INT_PTR CALLBACK record_page_proc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& selection = dialog_record<RecordSelection>(page);
    RecordPage& record = selection.page;
    if (auto done = dialog_look(page, look, message, wparam, lparam))
        return *done;
    if (auto done = dbs_record_page(page, record, message, wparam, lparam))
        return *done;

    switch (message) {
    case WM_INITDIALOG:
        list_all(record.table, record.list);
        return TRUE;
    case WM_NOTIFY: {
        const auto& notice = *reinterpret_cast<const NMHDR*>(lparam);
        if (notice.code == PSN_RESET)  // the wizard closes
            record.table.marked = dbs_selected_records(record.list);
        return on_notice(page, selection, notice);
    }
    case WM_COMMAND:
        if (wparam == id_search)
            open_search(page, record);
    }
    return FALSE;
}

// Who reads before printing that a text is too long may also change it in the table. Where no row has come or gone, a
// record that is not known any more is the one in its place. If one is missing all the same, nothing stays marked.
static void find_marked_again(ShownTable& table, const TableRows& rows)
{
    std::vector<FoundAgain> found = prt_find_again(prt_take_fingerprint(*table.rows), prt_take_fingerprint(rows));
    std::set<int> known;
    for (const FoundAgain& again : found)
        known.insert(again.record);
    for (int record = 1; record <= std::ssize(found) && found.size() == rows.records.size(); ++record)
        if (found[record - 1].record < 0 && !known.contains(record))
            found[record - 1].record = record;
    for (int& record : table.marked)
        record = found[record - 1].record;
    if (std::ranges::count(table.marked, -1))
        table.marked.clear();
    for (const auto& [before, chosen] : std::exchange(table.given, {}))
        if (const int record = found[before - 1].record; record > 0)
            table.given[record] = {record, chosen.copies, chosen.back};
}

void dbs_show_db_print_sheet(HWND owner)
{
    if (!dbs_has_fields(g_open.document)) {
        ui_message(owner, txt::erstellen_sie_bitte_zuerst_eine);
        return;
    }
    const auto rows = dbs_read_records(owner, g_open.document);
    if (!rows)
        return;
    canvas_select({});
    dbs_offer_to_join_lines(owner);
    // Who reads before printing that a text is too long changes the label and finds the wizard as he has left it.
    static ShownTable table;
    if (!table.rows || !dbs_is_same_table(table.design.database, g_open.document.database) ||
        table.rows->fields != rows->fields)
        table = {};
    else if (*table.rows != *rows)
        find_marked_again(table, *rows);
    table.design = g_open.document;
    table.rows = rows;
    run_selection(owner, {"#331", txt::datensaetze_auswaehlen, record_page_proc}, table);
}
