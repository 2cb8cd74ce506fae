#pragma once
#include <windows.h>

// "Ansichtshilfen": what is shown over the label to help with placing. Its pages act at once.
enum class ViewAidsPage { help_lines, grid, points, register_division, card_centre };
void view_show_view_aids_sheet(HWND owner, ViewAidsPage first);

// Replaces the document's help lines by one of the stored sets for its format.
void view_show_preset_help_lines_dialog(HWND owner);
void view_show_preset_save_dialog(HWND owner);  // adds the document's help lines to these sets
