#pragma once
#include <windows.h>

#include <optional>

#include "doc/element_record.h"

// Keys that move the caret or take letters away

bool canvas_caret_key(WPARAM key);      // arrows, End, Home, Delete; false: there is no caret
void canvas_erase_back(bool by_word);   // the letter or word before the caret; from an empty line to the one above
void canvas_go_to_next_text(int step);  // in a form to the next box
std::optional<int> canvas_line_beyond(const ElementRecord& text, int step);  // from the caret in it up or down
