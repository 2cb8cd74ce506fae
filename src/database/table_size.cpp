#include "database/table_size.h"

#include "kits/table/table.h"
#include "support/settings.h"

bool dbs_has_large_cells() { return ini_read_int("DBTabelle", "Size") == 1; }

void dbs_set_large_cells(bool large) { ini_write("DBTabelle", "Size", large ? 1 : 0); }

void dbs_size_rows(HWND grid)
{
    const int height_px = dbs_has_large_cells() ? 30 : 18;
    for (int row = 0; row <= CKTBLGetRowCount(grid); ++row)
        CKTBLSetRowHeight(grid, row, height_px);
}

void dbs_size_columns(HWND grid, std::span<const int> widths_px)
{
    for (int column = 0; column < static_cast<int>(widths_px.size()); ++column)
        CKTBLSetColumnWidth(grid, column, widths_px[column]);
}
