#pragma once
#include <windows.h>

#include <optional>

// Buttons for the characters 32 to 255 in rows of 16. They take the place of a control of the template, also for the
// Tab key; the arrow keys go from one to the next in each direction.
void text_add_character_grid(HWND dialog, int place, DWORD button_style);

constexpr int first_grid_code = 32, last_grid_code = 255;
HWND text_grid_button(HWND dialog, int code);
std::optional<int> text_code_of_button(int control);  // nothing for other controls
