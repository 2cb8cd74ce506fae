#pragma once
#include <windows.h>

#include "print/stored_labels.h"

// Prints the marked rows of a grid of stored labels (see job_grid.h), or shows them as they would be printed. False:
// not printed as a whole.
bool prt_show_job_print_dialog(HWND owner, HWND grid, const ReplacedText& replacement = {});
void prt_show_job_preview(HWND owner, HWND grid, const ReplacedText& replacement = {});
