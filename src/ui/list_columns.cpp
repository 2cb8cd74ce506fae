#include "ui/list_columns.h"

void ui_add_column(HWND list, int column, const UiText& title, int width_px, int format)
{
    LVCOLUMNA added = {};
    added.mask = LVCF_TEXT | LVCF_WIDTH | LVCF_FMT;
    added.pszText = const_cast<char*>(title.value.c_str());
    added.cx = width_px;
    added.fmt = format;
    SendMessageA(list, LVM_INSERTCOLUMNA, column, reinterpret_cast<LPARAM>(&added));
}

std::vector<int> ui_selected_rows(HWND list)
{
    std::vector<int> rows;
    for (int row = -1; (row = ListView_GetNextItem(list, row, LVNI_SELECTED)) >= 0;)
        rows.push_back(row);
    return rows;
}
