#pragma once
#include <windows.h>

#include <string>

#include "geometry/centring.h"

// Typing on the label

void canvas_type_character(char character);  // also Enter, Tab and Backspace

// Who has no mouse, or types label by label, does not click first. False: the label has texts of its own, or something
// else lies where the first one would begin.
bool canvas_begin_first_text();
bool canvas_begin_line(POINT place, TextHold hold);  // false: something else lies there

// At the caret, or in the place of the marked text. False: it has no room, as the user was told.
bool canvas_paste_line(const std::string& line);
