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
