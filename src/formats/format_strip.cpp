#include "formats/format_strip.h"

#include "kits/table/table.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/text.h"

void fmt_show_format_strip(HWND grid, const std::string& format_name)
{
    constexpr int title_px = 60;
    RECT room;
    GetClientRect(grid, &room);
    CKTBLSetFlags(grid, TableUse::show);
    CKTBLSetSize(grid, 1, 2);
    CKTBLSetRowHeight(grid, 0, 0);
    CKTBLSetColumnWidth(grid, 0, 0);
    CKTBLSetColumnWidth(grid, 1, title_px);
    CKTBLSetColumnWidth(grid, 2, width_of(room) - title_px);
    CKTBLSetText(grid, 1, 1, ui_string(txt::format_32937));
    CKTBLSetText(grid, 1, 2, format_name);
    CKTBLModifyRectAttr(grid, {1, 1, 2, 1}, {.background = RGB(210, 250, 220)});
}
