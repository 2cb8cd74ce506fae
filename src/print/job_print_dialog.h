#pragma once
#include <windows.h>

// Prints the marked rows of a grid of stored labels (see job_grid.h), or shows them as they would be printed.
void prt_show_job_print_dialog(HWND owner, HWND grid);
void prt_show_job_preview(HWND owner, HWND grid);
