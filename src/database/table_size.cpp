#include "database/table_size.h"

#include "kits/table/table.h"
#include "support/settings.h"

bool dbs_has_large_cells() { return ini_read_int("DBTabelle", "Size") == 1; }

void dbs_set_large_cells(bool large) { ini_write("DBTabelle", "Size", large ? 1 : 0); }

void dbs_size_grid(HWND grid, std::span<const int> widths_px)
{
    const bool large = dbs_has_large_cells();
    const int rows = CKTBLGetRowCount(grid), columns = static_cast<int>(widths_px.size());
    for (int column = 0; column < columns; ++column)
        CKTBLSetColumnWidth(grid, column, widths_px[column]);
    for (int row = 0; row <= rows; ++row)
        CKTBLSetRowHeight(grid, row, large ? 30 : 18);
    CKTBLModifyRectAttr(grid, {0, 0, columns - 1, rows}, {.text_size = static_cast<uint16_t>(large ? 140 : 80)});
}
