#pragma once
#include <windows.h>

#include <array>
#include <optional>
#include <string>
#include <vector>

// Named tables with a colour for each character code, kept in the folder "char_col" of the program.
using CharColors = std::array<COLORREF, 256>;

bool text_save_char_colors(const std::string& name, const CharColors& colors);
std::vector<std::string> text_list_char_colors();
std::optional<CharColors> text_load_char_colors(const std::string& name);  // nothing when it is no such table
