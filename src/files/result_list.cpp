#include "files/result_list.h"

#include <commctrl.h>

#include <algorithm>

#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/shown_path.h"
#include "ui/list_columns.h"
#include "ui/list_rows.h"

constexpr int first_category_icon = 400, icon_px = 16;

static void set_text(HWND list, int row, int column, const std::string& text)
{
    LVITEMA item = {};
    item.iSubItem = column;
    item.pszText = const_cast<char*>(text.c_str());
    SendMessageA(list, LVM_SETITEMTEXTA, row, reinterpret_cast<LPARAM>(&item));
}

// Looks into the next file whose row is seen and does not tell all yet. False: there is none.
static bool show_next_details(ResultList& list)
{
    const int first = ListView_GetTopIndex(list.window),
              end = std::min<int>(first + ListView_GetCountPerPage(list.window) + 1, std::size(list.entries));
    for (int row = first; row < end; ++row) {
        FileListEntry& entry = list.entries[row];
        if (entry.category != category_not_read && (entry.bytes || !list.with_bytes))
            continue;
        file_read_details(entry, list.with_bytes);
        if (list.with_bytes)
            set_text(list.window, row, 2, std::to_string(*entry.bytes));
        LVITEMA item = {};
        item.mask = LVIF_IMAGE;
        item.iItem = row;
        item.iImage = entry.category;
        SendMessageA(list.window, LVM_SETITEMA, 0, reinterpret_cast<LPARAM>(&item));
        return true;
    }
    return false;
}

// Timers wait until there is nothing else to do, so the user can choose a file meanwhile.
static LRESULT CALLBACK details_proc(HWND window, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR list)
{
    constexpr UINT_PTR details_timer = 77;
    if (message == WM_TIMER && wparam == details_timer) {
        if (!show_next_details(*reinterpret_cast<ResultList*>(list)))
            KillTimer(window, details_timer);
        return 0;
    }
    constexpr WPARAM control_a = 1;
    if (message == WM_CHAR && wparam == control_a) {
        ListView_SetItemState(window, -1, LVIS_SELECTED, LVIS_SELECTED);
        return 0;
    }
    if (message == WM_PAINT)
        SetTimer(window, details_timer, USER_TIMER_MINIMUM, nullptr);
    return DefSubclassProc(window, message, wparam, lparam);
}

void file_init_result_list(ResultList& list, HWND window)
{
    list.window = window;
    SetWindowSubclass(window, details_proc, 0, reinterpret_cast<DWORD_PTR>(&list));
    ListView_SetExtendedListViewStyle(window, LVS_EX_FULLROWSELECT);
    ui_add_column(window, 0, txt::dateiname_32684, 185);
    ui_add_column(window, 1, txt::verzeichnis_32688, 250);

    HIMAGELIST icons = ImageList_Create(icon_px, icon_px, ILC_COLOR32 | ILC_MASK, category_count, 0);
    for (int category = 0; category < category_count; ++category) {
        const LPCSTR name = MAKEINTRESOURCEA(first_category_icon + category);
        const HANDLE icon = LoadImageA(GetModuleHandleA(nullptr), name, IMAGE_ICON, icon_px, icon_px, LR_SHARED);
        ImageList_AddIcon(icons, static_cast<HICON>(icon));
    }
    ListView_SetImageList(window, icons, LVSIL_SMALL);  // which releases it at its end
}

void file_show_results(ResultList& list, std::vector<FileListEntry> entries)
{
    list.entries = std::move(entries);
    SendMessageA(list.window, WM_SETREDRAW, FALSE, 0);
    ListView_DeleteAllItems(list.window);
    for (int row = 0; row < static_cast<int>(list.entries.size()); ++row) {
        const FileListEntry& entry = list.entries[row];
        std::string name = app_get_file_name(shown_path(entry.path()));
        LVITEMA item = {};
        item.mask = LVIF_TEXT | LVIF_IMAGE;
        item.iItem = row;
        item.iImage = entry.category;
        item.pszText = name.data();
        SendMessageA(list.window, LVM_INSERTITEMA, 0, reinterpret_cast<LPARAM>(&item));
        set_text(list.window, row, 1, shown_path(entry.folder));
        if (entry.bytes)
            set_text(list.window, row, 2, std::to_string(*entry.bytes));
        if (!entry.back.empty()) {
            set_text(list.window, row, 2, app_get_file_name(entry.back));
            set_text(list.window, row, 3, app_get_folder(entry.back));
        }
    }
    SendMessageA(list.window, WM_SETREDRAW, TRUE, 0);
}

static bool comes_before(const FileListEntry& a, const FileListEntry& b, int column)
{
    if (column == 2)
        return a.bytes < b.bytes;
    const auto text = column == 0 ? &FileListEntry::name : &FileListEntry::folder;
    return compare_ignoring_case(a.*text, b.*text) < 0;
}

void file_sort_results(ResultList& list, int column)
{
    std::vector<FileListEntry> entries = std::move(list.entries);
    std::stable_sort(entries.begin(), entries.end(),
                     [=](const FileListEntry& a, const FileListEntry& b) { return comes_before(a, b, column); });
    file_show_results(list, std::move(entries));
}

void file_select_result(ResultList& list, const std::string& name)
{
    const auto entry = std::find_if(list.entries.begin(), list.entries.end(),
                                    [&](const FileListEntry& e) { return equal_ignoring_case(e.name, name); });
    if (entry == list.entries.end())
        return;
    const int row = static_cast<int>(entry - list.entries.begin());
    ListView_SetItemState(list.window, row, LVIS_SELECTED | LVIS_FOCUSED, LVIS_SELECTED | LVIS_FOCUSED);
    ListView_EnsureVisible(list.window, row, FALSE);
}

std::vector<FileListEntry> file_selected_results(const ResultList& list)
{
    std::vector<FileListEntry> selected;
    for (const int row : ui_selected_rows(list.window))
        selected.push_back(list.entries.at(row));
    return selected;
}

std::vector<FileListEntry> file_some_selected(const ResultList& list)
{
    std::vector<FileListEntry> selected = file_selected_results(list);
    if (selected.empty())
        ui_message(GetParent(list.window), txt::bitte_markieren_sie_eine_datei);
    return selected;
}

std::optional<FileListEntry> file_only_selected(const ResultList& list)
{
    const int count = ListView_GetSelectedCount(list.window);
    if (count == 1)
        return list.entries.at(ListView_GetNextItem(list.window, -1, LVNI_SELECTED));
    ui_message(GetParent(list.window),
               count ? txt::bitte_markieren_sie_eine_datei : txt::bitte_markieren_sie_einen_aufkleber);
    return std::nullopt;
}
