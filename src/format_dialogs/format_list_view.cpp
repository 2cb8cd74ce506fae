#include "format_dialogs/format_list_view.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "strings_main.h"
#include "support/handles.h"
#include "support/settings.h"
#include "support/text.h"
#include "ui/list_columns.h"

static constexpr int first_icon = 400, icon_count = 16, icon_px = 16;

namespace {
struct Column {
    int title;
    const char* plain_title;
    const char* width_key;  // nullptr = hidden
    int width_px;
    bool right;
};
}  // namespace
static constexpr std::array<Column, format_column_count> columns = {{
    {txt::typ_40037, nullptr, "Type", 98, false},
    {txt::breite_40038, nullptr, "Breite", 48, true},
    {txt::hoehe_40039, nullptr, "Höhe", 48, true},
    {txt::anzahl_etiketten, nullptr, "Anzahl", 56, true},
    {txt::marken, nullptr, "Marke", 68, false},
    {txt::artikelnummer, nullptr, "ArtNr", 108, false},
    {txt::papiergroesse, nullptr, "Papier", 70, false},
    {txt::bezeichnung_40041, nullptr, "Bezeichnung", 360, false},
    {0, "ID", nullptr, 0, false},
    {0, "IE", nullptr, 0, false},
    {txt::vorlagenverzeichnis, nullptr, "Vorlage", 160, false},
}};

static HWND header_of(const FormatListView& list) { return ListView_GetHeader(list.window); }

std::string fmt_column_title(int column)
{
    return columns[column].title ? ui_string(columns[column].title) : columns[column].plain_title;
}

static void add_column(HWND window, int index)
{
    const Column& column = columns[index];
    const int width_px =
        column.width_key ? ini_read_int("Breite", column.width_key, column.width_px, format_list_ini) : 0;
    ui_add_column(window, index, fmt_column_title(index), width_px, column.right ? LVCFMT_RIGHT : LVCFMT_LEFT);
}

// Every column once, whatever stands in the settings
static std::array<int, format_column_count> kept_order()
{
    std::array<int, format_column_count> order, plain;
    std::iota(plain.begin(), plain.end(), 0);
    for (int i = 0; i < format_column_count; ++i)
        order[i] = ini_read_int("Pos", std::to_string(i).c_str(), i, format_list_ini);
    return std::is_permutation(order.begin(), order.end(), plain.begin()) ? order : plain;
}

// All of them side by side on the colour of the list
static std::unique_ptr<MemoryDc> load_icons(HWND window)
{
    auto icons = std::make_unique<MemoryDc>(WindowDc(window), icon_count * icon_px, icon_px);
    const RECT whole = {0, 0, icon_count * icon_px, icon_px};
    FillRect(*icons, &whole, GetSysColorBrush(COLOR_WINDOW));
    for (int i = 0; i < icon_count; ++i) {
        const UniqueIcon icon(static_cast<HICON>(
            LoadImageA(GetModuleHandleA(nullptr), MAKEINTRESOURCEA(first_icon + i), IMAGE_ICON, icon_px, icon_px, 0)));
        DrawIconEx(*icons, i * icon_px, 0, icon.get(), icon_px, icon_px, 0, nullptr, DI_NORMAL);
    }
    return icons;
}

void fmt_set_up_list(FormatListView& list, HWND window)
{
    list.window = window;
    ListView_SetExtendedListViewStyle(window, LVS_EX_FULLROWSELECT | LVS_EX_HEADERDRAGDROP);
    list.icons = load_icons(window);
    list.row_height.reset(ImageList_Create(icon_px, icon_px, ILC_COLOR, 0, 0));
    ListView_SetImageList(window, list.row_height.get(), LVSIL_SMALL);
    for (int i = 0; i < format_column_count; ++i)
        add_column(window, i);
    list.sort_marks = ui_load_picture_list("SORTVIEW");
    Header_SetImageList(header_of(list), list.sort_marks.get());
    auto order = kept_order();
    ListView_SetColumnOrderArray(window, format_column_count, order.data());
}

void fmt_save_list_columns(const FormatListView& list)
{
    for (int i = 0; i < format_column_count; ++i)
        if (columns[i].width_key)
            ini_write("Breite", columns[i].width_key, ListView_GetColumnWidth(list.window, i), format_list_ini);
    std::array<int, format_column_count> order;
    if (!ListView_GetColumnOrderArray(list.window, format_column_count, order.data()))
        return;
    for (int i = 0; i < format_column_count; ++i)
        ini_write("Pos", std::to_string(i), order[i], format_list_ini);
}

// The name of the sorted column stays readable beside its arrow.
static void make_room_for_sort_mark(const FormatListView& list)
{
    if (!columns[list.sort_column].width_key)
        return;
    const int margins_px = 4 * Header_GetBitmapMargin(header_of(list));
    const int needed_px =
        ListView_GetStringWidth(list.window, fmt_column_title(list.sort_column).c_str()) + icon_px + margins_px;
    if (ListView_GetColumnWidth(list.window, list.sort_column) < needed_px)
        ListView_SetColumnWidth(list.window, list.sort_column, needed_px);
}

static void show_sort_mark(const FormatListView& list)
{
    constexpr int up = 1, down = 2;
    make_room_for_sort_mark(list);
    for (int i = 0; i < format_column_count; ++i) {
        HDITEMA item = {};
        item.mask = HDI_FORMAT | HDI_IMAGE;
        item.fmt = HDF_STRING | (columns[i].right ? HDF_RIGHT : HDF_LEFT);
        if (i == list.sort_column) {
            item.fmt |= HDF_IMAGE | HDF_BITMAP_ON_RIGHT;
            item.iImage = list.descending ? down : up;
        }
        SendMessageA(header_of(list), HDM_SETITEMA, i, reinterpret_cast<LPARAM>(&item));
    }
}

static bool has_scroll_bar(HWND window) { return GetWindowLongPtrA(window, GWL_STYLE) & WS_VSCROLL; }

// Left to itself, the control paints headings and scroll bars again and again while it counts its rows.
static void count_rows(const FormatListView& list)
{
    const HWND window = list.window;
    const bool had_scroll_bar = has_scroll_bar(window);
    UpdateWindow(header_of(list));  // hidden windows forget what they have to paint
    DefWindowProcA(window, WM_SETREDRAW, FALSE, 0);
    ListView_SetItemCount(window, static_cast<int>(list.rows.size()));
    ListView_EnsureVisible(window, 0, FALSE);
    DefWindowProcA(window, WM_SETREDRAW, TRUE, 0);

    constexpr UINT all = RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN;
    const int bar_px = GetSystemMetrics(SM_CXVSCROLL);
    RECT area, headings;
    GetClientRect(window, &area);
    GetClientRect(header_of(list), &headings);
    const RECT rows = {0, headings.bottom, area.right + bar_px, area.bottom + bar_px};
    RedrawWindow(window, &rows, nullptr, all);
    const RECT above_bar = {area.right - bar_px, 0, area.right + bar_px, headings.bottom};
    if (has_scroll_bar(window) != had_scroll_bar)
        RedrawWindow(window, &above_bar, nullptr, all);
}

static void show_rows(const FormatListView& list)
{
    if (const int selected = ListView_GetNextItem(list.window, -1, LVNI_SELECTED); selected >= 0)
        ListView_SetItemState(list.window, selected, 0, LVIS_SELECTED | LVIS_FOCUSED);
    count_rows(list);
}

void fmt_fill_format_list(FormatListView& list, const FormatFilter& filter)
{
    list.rows.clear();
    for (int i = 0; i < static_cast<int>(list.items.size()); ++i)
        if (filter(list.items[i]))
            list.rows.push_back(i);
    if (list.sort_column >= 0)
        fmt_sort_rows(list.rows, list.items, list.sort_column, list.descending);
    show_rows(list);
}

static void sort_list(FormatListView& list, int column, bool descending)
{
    const FormatListItem* selected = fmt_selected_item(list);
    list.marking = true;
    list.sort_column = column;
    list.descending = descending;
    fmt_sort_rows(list.rows, list.items, column, descending);
    show_sort_mark(list);
    show_rows(list);
    if (selected)
        fmt_select_in_list(list, selected->record);
    list.marking = false;
}

void fmt_sort_list_as_before(FormatListView& list)
{
    const int column = ini_read_int("Sort", "Item", column_article_number, format_list_ini);
    const bool descending = ini_read_int("Sort", "Richtung", 1, format_list_ini) != 0;
    sort_list(list, std::clamp(column, 0, format_column_count - 1), descending);
}

void fmt_sort_list_as_clicked(FormatListView& list, int column)
{
    sort_list(list, column, column == list.sort_column && !list.descending);
    ini_write("Sort", "Item", column, format_list_ini);
    ini_write("Sort", "Richtung", list.descending ? 1 : 0, format_list_ini);
}

static void select_row(const FormatListView& list, int row)
{
    ListView_SetItemState(list.window, row, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
    ListView_EnsureVisible(list.window, row, FALSE);
}

void fmt_mark_first_row(FormatListView& list)
{
    list.marking = true;
    if (!list.rows.empty())
        select_row(list, 0);
    list.marking = false;
}

// Label files know own formats by name alone, and colleagues may have moved them in the library.
void fmt_select_in_list(const FormatListView& list, const SheetFormat& format)
{
    const auto row = std::ranges::find_if(list.rows, [&](int item) {
        const FormatRecord& record = list.items[item].record;
        return record.code == format.code && (!format.is_own() || record.name == format.name);
    });
    if (row != list.rows.end())
        select_row(list, static_cast<int>(row - list.rows.begin()));
}

const FormatListItem* fmt_selected_item(const FormatListView& list)
{
    const int row = ListView_GetNextItem(list.window, -1, LVNI_SELECTED);
    return row >= 0 && row < static_cast<int>(list.rows.size()) ? &list.items[list.rows[row]] : nullptr;
}

static void give_text(const FormatListView& list, LVITEMA& asked)
{
    if (asked.iItem < 0 || asked.iItem >= static_cast<int>(list.rows.size()))
        return;
    const FormatListItem& item = list.items[list.rows[asked.iItem]];
    if (asked.mask & LVIF_TEXT)
        lstrcpynA(asked.pszText, item.text(asked.iSubItem).c_str(), asked.cchTextMax);
}

// ---- Painting. The control by itself asks and measures so much for each row that one would wait for it while typing
// in the search.

using Headings = std::array<RECT, format_column_count>;

static void paint_row(const FormatListView& list, HDC dc, const RECT& area, int row, const Headings& headings)
{
    constexpr int margin_px = 6;
    const FormatListItem& item = list.items[list.rows[row]];
    const bool selected = ListView_GetItemState(list.window, row, LVIS_SELECTED) != 0;
    const bool highlit = selected && GetFocus() == list.window;
    const HBRUSH ground = GetSysColorBrush(highlit ? COLOR_HIGHLIGHT : selected ? COLOR_BTNFACE : COLOR_WINDOW);
    SetTextColor(dc, GetSysColor(highlit ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));

    FillRect(dc, &area, GetSysColorBrush(COLOR_BTNFACE));  // what is left of it between the cells are their lines
    for (int column = 0; column < format_column_count; ++column) {
        RECT cell = {area.left + headings[column].left, area.top, area.left + headings[column].right - 1,
                     area.bottom - 1};
        if (cell.left >= cell.right)
            continue;
        if (column == column_type) {
            const int icon = format_list_groups()[item.list_group].icon;
            const int width = std::min(icon_px, width_of(cell));
            BitBlt(dc, cell.left, cell.top, width, icon_px, *list.icons, icon * icon_px, 0, SRCCOPY);
            cell.left += width;
        }
        FillRect(dc, &cell, ground);
        InflateRect(&cell, -margin_px, 0);
        const std::string text = item.text(column);
        DrawTextA(
            dc, text.data(), static_cast<int>(text.size()), &cell,
            DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS | (columns[column].right ? DT_RIGHT : DT_LEFT));
    }
}

static void paint_rows(const FormatListView& list, HDC dc)
{
    Headings headings;
    for (int column = 0; column < format_column_count; ++column)
        Header_GetItemRect(header_of(list), column, &headings[column]);
    const int first = ListView_GetTopIndex(list.window);
    const int end = std::min(first + ListView_GetCountPerPage(list.window) + 1, static_cast<int>(list.rows.size()));
    RECT area;
    ListView_GetItemRect(list.window, first, &area, LVIR_BOUNDS);
    const Selected font(dc, reinterpret_cast<HFONT>(SendMessageA(list.window, WM_GETFONT, 0, 0)));
    SetBkMode(dc, TRANSPARENT);
    for (int row = first; row < end; ++row, OffsetRect(&area, 0, height_of(area)))
        if (RectVisible(dc, &area))
            paint_row(list, dc, area, row, headings);
}

static int find_typed(const FormatListView& list, const std::string& typed, int start)
{
    const int count = static_cast<int>(list.rows.size()), column = std::max(list.sort_column, 0);
    for (int i = 0; i < count; ++i) {
        const int row = (std::max(start, 0) + i) % count;
        const std::string text = trimmed(list.items[list.rows[row]].text(column));
        if (equal_ignoring_case(std::string_view(text).substr(0, typed.size()), typed))
            return row;
    }
    return -1;
}

std::optional<LRESULT> fmt_list_notify(FormatListView& list, NMHDR& notice)
{
    switch (notice.code) {
    case LVN_GETDISPINFOA:
        give_text(list, reinterpret_cast<NMLVDISPINFOA&>(notice).item);
        return 0;
    case NM_CUSTOMDRAW: {
        const auto& paint = reinterpret_cast<const NMCUSTOMDRAW&>(notice);
        if (paint.dwDrawStage == CDDS_PREPAINT)
            paint_rows(list, paint.hdc);
        return CDRF_SKIPDEFAULT;
    }
    case LVN_ODFINDITEMA: {
        const auto& asked = reinterpret_cast<const NMLVFINDITEMA&>(notice);
        return find_typed(list, asked.lvfi.psz, asked.iStart);
    }
    case LVN_ODFINDITEMW: {  // comes to ANSI windows as well
        const auto& asked = reinterpret_cast<const NMLVFINDITEMW&>(notice);
        return find_typed(list, from_wide(asked.lvfi.psz), asked.iStart);
    }
    case LVN_COLUMNCLICK:
        fmt_sort_list_as_clicked(list, reinterpret_cast<NMLISTVIEW&>(notice).iSubItem);
        return 0;
    case LVN_ITEMCHANGED:
        if (list.marking)
            return 0;
    }
    return std::nullopt;
}
