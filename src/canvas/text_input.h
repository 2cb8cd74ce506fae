#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "doc/document.h"

// Typing on the label: the caret stands in the current element. What is typed from its coming to its going is one step
// of undo.

void canvas_type_character(char character);  // also Enter, Tab and Backspace
void canvas_begin_text_of_empty_label();     // who has no mouse cannot click first

// At the caret, or in the place of the marked text. False: it has no room, as the user was told.
bool canvas_paste_line(const std::string& line);

// That text is under edit from now on; `begun`: where the user wants it, if it had no room there.
void canvas_place_caret(int element, int caret_index, std::optional<LabelPoint> begun = std::nullopt);
void canvas_start_text_edit();  // of the selected text, the caret at its start
void canvas_remove_caret();
