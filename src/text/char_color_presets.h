#pragma once
#include <windows.h>

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "doc/element_record.h"

using CharColors = std::array<COLORREF, 256>;               // for each character code
bool text_has_char_colors(const ElementRecord& element);    // else all its letters have that of the element
CharColors text_char_colors(const ElementRecord& element);  // in which a text shows its letters

// Named tables of them, kept in the folder "char_col" of the program
std::string text_char_color_file(const std::string& name);
bool text_save_char_colors(const std::string& name, const CharColors& colors);
std::vector<std::string> text_list_char_colors();
std::optional<CharColors> text_load_char_colors(const std::string& name);  // nothing when it is no such table
