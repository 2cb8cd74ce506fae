#pragma once
#include <windows.h>

#include <string>

// Replaces a text in the label files named in the marked rows of a grid of stored labels (see job_grid.h). True when
// files were changed.
bool doc_show_search_change_dialog(HWND owner, HWND grid, const std::string& text);
