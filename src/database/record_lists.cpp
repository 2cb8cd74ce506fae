#include "database/record_lists.h"

#include <commctrl.h>

#include <algorithm>
#include <cmath>
#include <numeric>

#include "database/broken_text.h"
#include "database/find_records.h"
#include "strings_main.h"
#include "support/german.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/list_columns.h"
#include "ui/list_rows.h"

// ---- Columns

constexpr int number_column = 0, copies_column = 1, back_file_column = 2, back_folder_column = 3;

static int first_field_column(const RecordList& list) { return list.for_print ? 4 : 1; }

// The chosen field comes first, the others follow as they stand in the table.
static int field_of_column(const RecordList& list, int column)
{
    const int place = column - first_field_column(list);
    if (place < 0)
        return -column;
    if (place == 0)
        return list.first_field;
    return place <= list.first_field ? place - 1 : place;
}

static std::string number_text(int number)
{
    const std::string text = std::to_string(number);
    return std::string(text.size() < 5 ? 5 - text.size() : 0, ' ') + text;
}

static std::string text_of(const RecordList& list, const ChosenRecord& record, int field)
{
    if (field >= 0)
        return list.table->records[record.record - 1][field];
    if (field == -copies_column)
        return std::to_string(record.copies);
    return field == -back_file_column ? app_get_file_name(record.back) : app_get_folder(record.back);
}

static std::string cell_text(const RecordList& list, int row, int column)
{
    const ChosenRecord& record = list.records[row];
    if (column == number_column)
        return number_text(list.for_print ? row + 1 : record.record);
    return text_of(list, record, field_of_column(list, column));
}

static const std::string& title_of_column(const RecordList& list, int column)
{
    return list.table->fields[field_of_column(list, column)];
}

static int text_width_px(HWND window, const std::string& text)
{
    constexpr int padding_px = 14;
    return padding_px +
           static_cast<int>(SendMessageA(window, LVM_GETSTRINGWIDTHA, 0, reinterpret_cast<LPARAM>(text.c_str())));
}

// Room for what stands in the first records, within bounds: the user can drag it.
static int field_width_px(const RecordList& list, int column)
{
    constexpr size_t looked_at = 100;
    constexpr int least_px = 90, most_px = 200;
    int width_px = least_px;
    const int field = field_of_column(list, column);
    for (size_t i = 0; i < std::min(looked_at, list.table->records.size()); ++i)
        width_px = std::max(width_px, text_width_px(list.window, list.table->records[i][field]));
    return std::min(width_px, most_px);
}

void dbs_set_up_record_list(RecordList& list, HWND window)
{
    list.window = window;
    ListView_SetExtendedListViewStyle(window, LVS_EX_FULLROWSELECT | LVS_EX_HEADERDRAGDROP | LVS_EX_GRIDLINES);
}

void dbs_show_table(RecordList& list, std::shared_ptr<const TableRows> table, int first_field)
{
    dbs_show_records(list, std::vector<ChosenRecord>());
    while (ListView_DeleteColumn(list.window, 0)) {
    }
    const int fields = static_cast<int>(table->fields.size());
    if (list.table && list.table->fields != table->fields)
        list.order.clear();
    list.table = std::move(table);
    list.first_field = std::clamp(first_field, 0, std::max(fields - 1, 0));

    const std::string widest = number_text(static_cast<int>(list.table->records.size()));
    ui_add_column(list.window, number_column, "Nr.", std::max(30, text_width_px(list.window, widest)));
    if (list.for_print) {
        ui_add_column(list.window, copies_column, txt::anzahl_16602, 55, LVCFMT_CENTER);
        ui_add_column(list.window, back_file_column, txt::rueckseite, 60, LVCFMT_CENTER);
        ui_add_column(list.window, back_folder_column, txt::verzeichnis_rueckseite, 75, LVCFMT_CENTER);
    }
    for (int i = 0; i < fields; ++i) {
        const int column = first_field_column(list) + i;
        ui_add_column(list.window, column, title_of_column(list, column), field_width_px(list, column));
    }
}

void dbs_show_field_first(RecordList& list, int first_field)
{
    if (first_field == list.first_field)
        return;
    list.first_field = first_field;
    for (int i = 0; i < static_cast<int>(list.table->fields.size()); ++i) {
        const int column = first_field_column(list) + i;
        LVCOLUMNA changed = {};
        changed.mask = LVCF_TEXT | LVCF_WIDTH;
        changed.pszText = const_cast<char*>(title_of_column(list, column).c_str());
        changed.cx = field_width_px(list, column);
        SendMessageA(list.window, LVM_SETCOLUMNA, column, reinterpret_cast<LPARAM>(&changed));
    }
    InvalidateRect(list.window, nullptr, FALSE);
}

// ---- Rows

// Selects rows, -1 = all. The window would also repaint each of them, which takes seconds for some ten thousand.
static void select_rows(HWND window, const std::vector<int>& rows, bool selected)
{
    SendMessageA(window, WM_SETREDRAW, FALSE, 0);
    for (const int row : rows)
        ListView_SetItemState(window, row, selected ? LVIS_SELECTED : 0, LVIS_SELECTED);
    SendMessageA(window, WM_SETREDRAW, TRUE, 0);
    InvalidateRect(window, nullptr, FALSE);
}
static void select_all(HWND window, bool selected) { select_rows(window, {-1}, selected); }

std::vector<int> dbs_selected_records(const RecordList& list)
{
    std::vector<int> records;
    for (const int row : ui_selected_rows(list.window))
        records.push_back(list.records[row].record);
    return records;
}

// The value is the same for all in a column that also has other texts with digits.
using SortKey = std::pair<double, std::string>;

static std::vector<SortKey> sort_keys(const RecordList& list, const std::vector<ChosenRecord>& records, int field)
{
    std::vector<std::string> texts;
    for (const ChosenRecord& record : records)
        texts.push_back(text_of(list, record, field));
    const ColumnValues values = field >= 0 ? dbs_column_values(*list.table, field) : ColumnValues(texts);
    std::vector<SortKey> keys;
    bool by_values = true;  // "ca. 2019" stands behind all dates, but 57a behind 57
    for (const std::string& text : texts) {
        const auto value = values.value(text);
        by_values = by_values && (value || values.has_dates() || text.find_first_of("0123456789") == std::string::npos);
        keys.push_back({value.value_or(text.empty() ? -HUGE_VAL : HUGE_VAL),
                        german_sort_key(dbs_text_in_order(text))});  // words stand behind, as in Excel
    }
    if (!by_values)
        for (SortKey& key : keys)
            key.first = 0;
    return keys;
}

static void sort_records(const RecordList& list, std::vector<ChosenRecord>& records, const SortedBy& by)
{
    if (records.size() < 2)
        return;
    const std::vector<SortKey> keys = sort_keys(list, records, by.field);
    std::vector<int> order(records.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](int a, int b) { return by.descending ? keys[b] < keys[a] : keys[a] < keys[b]; });
    std::vector<ChosenRecord> sorted;
    for (const int place : order)
        sorted.push_back(std::move(records[place]));
    records = std::move(sorted);
}

static void show_rows(RecordList& list, std::vector<ChosenRecord> records, const std::vector<int>& selected)
{
    ListView_SetItemCount(list.window, 0);  // forgets what was selected at once, where one row after another takes long
    select_all(list.window, false);
    list.records = std::move(records);
    ListView_SetItemCount(list.window, static_cast<int>(list.records.size()));  // repaints it
    if (selected.empty())
        return;
    std::vector<bool> is_selected(list.table->records.size() + 1);
    for (const int record : selected)
        is_selected[record] = true;
    std::vector<int> rows;
    for (int row = 0; row < static_cast<int>(list.records.size()); ++row)
        if (is_selected[list.records[row].record])
            rows.push_back(row);
    list.selecting = true;
    select_rows(list.window, rows, true);
    list.selecting = false;
}

void dbs_show_records(RecordList& list, std::vector<ChosenRecord> records, const std::vector<int>& selected)
{
    for (const SortedBy& by : list.order)
        sort_records(list, records, by);
    show_rows(list, std::move(records), selected);
}

void dbs_show_records(RecordList& list, const std::vector<int>& records, const std::vector<int>& selected)
{
    std::vector<ChosenRecord> chosen;
    for (const int record : records)
        chosen.push_back({.record = record});
    dbs_show_records(list, std::move(chosen), selected);
}

void dbs_show_in_order(RecordList& list, const RecordOrder& order)
{
    if (order == list.order)
        return;
    list.order = order;
    dbs_show_records(list, list.records, dbs_selected_records(list));
}

// The column by which the list is sorted already turns round.
static void sort_by(RecordList& list, int field)
{
    RecordOrder& order = list.order;
    const bool again = !order.empty() && order.back().field == field;
    const SortedBy by = {field, again && !order.back().descending};
    std::erase_if(order, [&](const SortedBy& before) { return before.field == field; });
    order.push_back(by);
    std::vector<ChosenRecord> records = list.records;
    sort_records(list, records, by);
    show_rows(list, std::move(records), dbs_selected_records(list));
}

bool dbs_something_selected(const RecordList& list)
{
    if (list.records.size() == 1)
        select_all(list.window, true);  // no other can be meant
    const bool any = ListView_GetSelectedCount(list.window) > 0;
    if (!any) {
        ui_message(GetParent(list.window), txt::bitte_markieren_sie_einen_datensatz);
        SetFocus(list.window);  // for the keys that select
    }
    return any;
}

std::vector<int> dbs_meant_rows(const RecordList& list)
{
    std::vector<int> rows = ui_selected_rows(list.window);
    if (rows.empty()) {
        rows.resize(list.records.size());
        std::iota(rows.begin(), rows.end(), 0);
    }
    return rows;
}

void dbs_change_meant(RecordList& list, const std::function<void(ChosenRecord&)>& change)
{
    for (const int row : dbs_meant_rows(list))
        change(list.records[row]);
    InvalidateRect(list.window, nullptr, FALSE);
    SetFocus(list.window);  // without it a selection is hardly seen
}

// ---- Notifications

static void give_text(const RecordList& list, LVITEMA& asked)
{
    const bool is_there = asked.iItem >= 0 && asked.iItem < static_cast<int>(list.records.size());
    if (is_there && (asked.mask & LVIF_TEXT))
        lstrcpynA(asked.pszText, dbs_on_one_line(cell_text(list, asked.iItem, asked.iSubItem)).c_str(),
                  asked.cchTextMax);
}

static LRESULT color_cell(const RecordList& list, NMLVCUSTOMDRAW& drawn)
{
    if (drawn.nmcd.dwDrawStage == CDDS_PREPAINT)
        return CDRF_NOTIFYITEMDRAW;
    if (drawn.nmcd.dwDrawStage == CDDS_ITEMPREPAINT)
        return CDRF_NOTIFYSUBITEMDRAW;
    if (drawn.nmcd.dwDrawStage != (CDDS_ITEMPREPAINT | CDDS_SUBITEM))
        return CDRF_DODEFAULT;
    const bool is_copies = list.for_print && drawn.iSubItem == copies_column;
    drawn.clrText = is_copies ? RGB(255, 255, 255) : RGB(0, 0, 0);
    drawn.clrTextBk = is_copies                         ? RGB(155, 0, 200)
                      : drawn.iSubItem == number_column ? RGB(192, 192, 192)
                                                        : RGB(255, 255, 255);
    return CDRF_NEWFONT;
}

static std::optional<LRESULT> answer(RecordList& list, NMHDR& notice)
{
    constexpr LRESULT not_found = -1;
    switch (notice.code) {
    case LVN_GETDISPINFOA:
        give_text(list, reinterpret_cast<NMLVDISPINFOA&>(notice).item);
        return 0;
    case LVN_ODFINDITEMA:
    case LVN_ODFINDITEMW:
        return not_found;
    case NM_CUSTOMDRAW:
        return color_cell(list, reinterpret_cast<NMLVCUSTOMDRAW&>(notice));
    case LVN_KEYDOWN:
        if (reinterpret_cast<const NMLVKEYDOWN&>(notice).wVKey == 'A' && GetKeyState(VK_CONTROL) < 0)
            select_all(list.window, true);
        return 0;
    case LVN_COLUMNCLICK:
        SetFocus(list.window);  // for the keys that select
        if (const int column = reinterpret_cast<const NMLISTVIEW&>(notice).iSubItem; column == number_column)
            select_all(list.window, ListView_GetSelectedCount(list.window) == 0);
        else
            sort_by(list, field_of_column(list, column));
        return 0;
    }
    return std::nullopt;
}

bool dbs_answer_list(RecordList& list, NMHDR& notice)
{
    if (!list.window || notice.hwndFrom != list.window)
        return false;
    const auto result = answer(list, notice);
    if (result)
        SetWindowLongPtrA(GetParent(list.window), DWLP_MSGRESULT, *result);
    return result.has_value();
}

std::optional<int> dbs_newly_selected(const RecordList& list, const NMHDR& notice)
{
    if (notice.hwndFrom != list.window || list.selecting)
        return std::nullopt;
    int row = -1;
    if (notice.code == LVN_ITEMCHANGED) {
        const auto& change = reinterpret_cast<const NMLISTVIEW&>(notice);
        if (change.uNewState & ~change.uOldState & LVIS_SELECTED)
            row = change.iItem;
    } else if (notice.code == LVN_ODSTATECHANGED) {  // a range, with the Shift key
        const auto& change = reinterpret_cast<const NMLVODSTATECHANGE&>(notice);
        if (change.uNewState & LVIS_SELECTED)
            row = change.iFrom == ListView_GetSelectionMark(list.window) ? change.iTo : change.iFrom;
    }
    const bool is_there = row >= 0 && row < static_cast<int>(list.records.size());
    return is_there ? std::optional(list.records[row].record) : std::nullopt;
}
