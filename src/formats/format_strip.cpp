#include "formats/format_strip.h"

#include "formats/format_lookup.h"
#include "kits/table/table.h"
#include "strings_main.h"

void fmt_show_format_strip(HWND grid, const std::string& format_name)
{
    CKTBLShowTitles(grid, 60, {txt::format_32937});
    CKTBLSetText(grid, 1, 2, fmt_shown_name(format_name));
    CKTBLModifyRectAttr(grid, {1, 1, 2, 1}, {.background = RGB(210, 250, 220)});
}
