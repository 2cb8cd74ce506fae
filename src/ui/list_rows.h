#pragma once
#include <windows.h>

#include <string>

// Rows of list boxes and of drop-down lists, which have messages of their own for the same things.

void ui_clear_rows(HWND list);
void ui_add_row(HWND list, const std::string& text);
int ui_chosen_row(HWND list);  // -1 = none
std::string ui_chosen_text(HWND list);
void ui_choose_row(HWND list, int row);
bool ui_choose_text(HWND list, const std::string& text);  // false: no row has it, and none is chosen

template <class Texts>
void ui_list_rows(HWND list, const Texts& texts)  // in place of those that were there
{
    ui_clear_rows(list);
    for (const auto& text : texts)
        ui_add_row(list, text);
}
