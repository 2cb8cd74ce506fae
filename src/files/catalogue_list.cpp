#include "files/catalogue_list.h"

#include <commctrl.h>

#include <algorithm>

#include "strings_main.h"
#include "support/text.h"
#include "ui/list_columns.h"

namespace {
struct Column {
    UiText title;
    int width_px;
    std::string CatalogueEntry::*text;
};
}  // namespace
static const std::array<Column, catalogue_columns>& columns()
{
    static const std::array<Column, catalogue_columns> all = {{
        {"Nr.", 40, nullptr},
        {txt::bezeichnung_i, 150, &CatalogueEntry::title1},
        {txt::bezeichnung_ii, 150, &CatalogueEntry::title2},
        {"Standort", 110, &CatalogueEntry::location},
        {"zur Zeit bei", 110, &CatalogueEntry::lent_to},
        {"Rangfolge", 70, &CatalogueEntry::ranking},
        {"Ersteller", 90, &CatalogueEntry::author},
        {"Dateiname", 260, &CatalogueEntry::label_file},
        {"Bemerkung", 200, &CatalogueEntry::remarks},
    }};
    return all;
}

std::vector<std::string> cat_field_names()
{
    std::vector<std::string> names;
    for (const Column& column : columns())
        if (column.text)
            names.push_back(column.title.value);
    return names;
}

std::vector<int> cat_find_entries(const Catalogue& catalogue, const CatalogueSearch& search)
{
    const auto field = columns().at(search.field + 1).text;
    std::vector<int> beginning, holding;
    for (int place = 0; place < static_cast<int>(catalogue.size()); ++place) {
        const std::string text = search.text.empty() ? "" : catalogue[place].*field;
        if (upper(text).starts_with(upper(search.text)))
            beginning.push_back(place);
        if (contains_ignoring_case(text, search.text))
            holding.push_back(place);
    }
    // Who remembers the second name of a title finds it, too.
    return beginning.empty() || field == &CatalogueEntry::remarks ? holding : beginning;
}

static bool cat_comes_before(const Catalogue& catalogue, int a, int b, int column)
{
    const auto field = columns().at(column).text;
    return field ? compare_ignoring_case(catalogue[a].*field, catalogue[b].*field) < 0 : a < b;
}

void cat_init_list_columns(CatalogueList& list, HWND window, const Catalogue& catalogue)
{
    list = {window, &catalogue};
    ListView_SetExtendedListViewStyle(window, LVS_EX_FULLROWSELECT | LVS_EX_GRIDLINES);
    for (int i = 0; i < catalogue_columns; ++i)
        ui_add_column(window, i, columns()[i].title, columns()[i].width_px);
}

void cat_fill_list(CatalogueList& list, std::vector<int> places)
{
    ListView_SetItemState(list.window, -1, 0, LVIS_SELECTED | LVIS_FOCUSED);
    list.rows = std::move(places);
    ListView_SetItemCount(list.window, static_cast<int>(list.rows.size()));
}

static std::string cell_text(const CatalogueList& list, int row, int column)
{
    const int place = list.rows[row];
    const auto field = columns()[column].text;
    return field ? (*list.catalogue)[place].*field : std::to_string(place + 1);
}

static void sort_by(CatalogueList& list, int column)
{
    bool& descending = list.descending[column];
    std::vector<int> rows = list.rows;
    std::ranges::stable_sort(rows, [&](int a, int b) {
        return descending ? cat_comes_before(*list.catalogue, b, a, column)
                          : cat_comes_before(*list.catalogue, a, b, column);
    });
    descending = !descending;
    cat_fill_list(list, std::move(rows));
}

bool cat_answer_list(CatalogueList& list, NMHDR& notice)
{
    constexpr LONG_PTR not_found = -1;
    if (!list.window || notice.hwndFrom != list.window)
        return false;
    switch (notice.code) {
    case LVN_GETDISPINFOA: {
        LVITEMA& asked = reinterpret_cast<NMLVDISPINFOA&>(notice).item;
        const bool is_there = asked.iItem >= 0 && asked.iItem < static_cast<int>(list.rows.size());
        if (is_there && (asked.mask & LVIF_TEXT))
            lstrcpynA(asked.pszText, cell_text(list, asked.iItem, asked.iSubItem).c_str(), asked.cchTextMax);
        return true;
    }
    case LVN_ODFINDITEMA:
    case LVN_ODFINDITEMW:
        SetWindowLongPtrA(GetParent(list.window), DWLP_MSGRESULT, not_found);
        return true;
    case LVN_COLUMNCLICK:
        return sort_by(list, reinterpret_cast<const NMLISTVIEW&>(notice).iSubItem), true;
    }
    return false;
}

std::optional<int> cat_newly_selected(const CatalogueList& list, const NMHDR& notice)
{
    if (notice.hwndFrom != list.window || notice.code != LVN_ITEMCHANGED)
        return std::nullopt;
    const auto& change = reinterpret_cast<const NMLISTVIEW&>(notice);
    const bool is_there = change.iItem >= 0 && change.iItem < static_cast<int>(list.rows.size());
    if (!is_there || !(change.uNewState & ~change.uOldState & LVIS_SELECTED))
        return std::nullopt;
    return list.rows[change.iItem];
}
