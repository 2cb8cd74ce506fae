#pragma once
#include <windows.h>

#include <functional>
#include <vector>

#include "ui/unit_choice.h"

// What the pages of the sheet "Ansichtshilfen" share.
struct ViewAidsSheet {
    MeasureFields fields;
    COLORREF line_color = RGB(0, 0, 255);  // of the next help line
};

// The page "Hilfslinien": a table of all help lines, and fields for a new or the selected one.
INT_PTR CALLBACK HelpLinePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);

// Moves lines together, or gives them one length, as often as the user wants; `changed` follows each time.
void view_show_help_line_change_dialog(HWND owner, const std::vector<int>& lines, const std::function<void()>& changed);
