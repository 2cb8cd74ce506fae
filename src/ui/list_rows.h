#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

// Rows of list boxes and of drop-down lists, which have messages of their own for the same things.

void ui_clear_rows(HWND list);
int ui_add_row(HWND list, const std::string& text, int number = 0);  // what it stands for; gives its place
std::string ui_row_text(HWND list, int row);                         // empty when there is no such row
int ui_chosen_row(HWND list);                                        // -1 = none
std::string ui_chosen_text(HWND list);
std::optional<int> ui_chosen_number(HWND list);
void ui_choose_row(HWND list, int row);
bool ui_choose_text(HWND list, const std::string& text);  // false: no row has it, and none is chosen
std::vector<int> ui_selected_rows(HWND list);             // where there may be several, also in lists with columns

template <class Texts>
void ui_list_rows(HWND list, const Texts& texts)  // in place of those that were there
{
    ui_clear_rows(list);
    for (const auto& text : texts)
        ui_add_row(list, text);
}
