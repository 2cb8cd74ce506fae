#pragma once
#include <windows.h>

#include <string>

// Put into the texts of all labels for this print alone; nothing is replaced when `search` is empty.
struct TextReplacement {
    std::string search, replacement;
};

// Prints the marked rows of a grid of stored labels (see job_grid.h), or shows them as they would be printed.
void prt_show_job_print_dialog(HWND owner, HWND grid, const TextReplacement& replacement = {});
void prt_show_job_preview(HWND owner, HWND grid, const TextReplacement& replacement = {});
