#pragma once
#include <memory>
#include <optional>

#include "formats/format_list.h"
#include "support/gdi.h"
#include "ui/pictures.h"

// The list of formats in a dialog. The control asks for the rows that it shows, so a thousand formats are there as
// quickly as ten. Typing in it goes to the row whose text in the sorted column begins so.
struct FormatListView {
    HWND window = nullptr;
    std::vector<FormatListItem> items;
    std::vector<int> rows;  // shown: indices of items
    int sort_column = -1;   // -1 = in the order of the items
    bool descending = false;
    bool marking = false;  // the list selects a row by itself: the user has chosen nothing
    std::unique_ptr<MemoryDc> icons;
    UniqueImageList row_height, sort_marks;
};

void fmt_set_up_list(FormatListView& list, HWND window);  // columns, widths and order as they were left
void fmt_save_list_columns(const FormatListView& list);
std::string fmt_column_title(int column);

void fmt_fill_format_list(FormatListView& list, const FormatFilter& filter);     // nothing is selected then
void fmt_sort_list_as_clicked(FormatListView& list, int column);                 // the second time in descending order
void fmt_sort_list_as_before(FormatListView& list);                              // as the user has left it
void fmt_select_in_list(const FormatListView& list, const SheetFormat& format);  // when it is there
void fmt_mark_first_row(FormatListView& list);                        // selects it without telling the dialog
const FormatListItem* fmt_selected_item(const FormatListView& list);  // nullptr = none

// Notifications that the list answers by itself; without a result they are the dialog's.
std::optional<LRESULT> fmt_list_notify(FormatListView& list, NMHDR& notice);
