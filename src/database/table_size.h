#pragma once
#include <windows.h>

#include <span>

// The grids for tables have small or large cells, as the user likes.
bool dbs_has_large_cells();
void dbs_set_large_cells(bool large);
void dbs_size_grid(HWND grid, std::span<const int> widths_px);  // of its columns, from 0
