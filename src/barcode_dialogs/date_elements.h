#pragma once
#include <windows.h>

#include <string>

// Dates and years as texts on the open label. False: nothing was added.

bool ser_insert_date_text(HWND owner);  // asks for the date and how it is written
bool ser_insert_text_element(const std::string& text);

void ser_show_year_dialog(HWND owner);  // adds a year or changes the selected one
