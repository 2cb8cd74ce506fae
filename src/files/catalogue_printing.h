#pragma once
#include <windows.h>

#include <vector>

#include "files/catalogue.h"

// Prints a catalogue as a table that lies across the sheet. The user can sort it before.
void cat_show_print_dialog(HWND owner, const Catalogue& catalogue);

constexpr int catalogue_rows_on_page = 27;
// One page of it. The rows are places in the catalogue, the device has that many pixels in an inch.
void cat_draw_page(HDC dc, const Catalogue& catalogue, const std::vector<int>& rows, int page, bool with_lines,
                   int dpi);
