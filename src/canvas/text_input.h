#pragma once
#include <windows.h>

#include <string>

// Typing on the label

void canvas_type_character(char character);  // also Enter, Tab and Backspace
void canvas_begin_text_of_empty_label();     // who has no mouse cannot click first

// At the caret, or in the place of the marked text. False: it has no room, as the user was told.
bool canvas_paste_line(const std::string& line);
