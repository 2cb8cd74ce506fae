#pragma once
#include <string>
#include <vector>

constexpr int max_recent_formats = 22;

// The settings keys of the formats chosen last, the newest first
std::vector<std::string> fmt_load_recent_formats();
void fmt_add_recent_format(const std::string& key);
// A format that was corrected under another name is still the one that was chosen and that the program starts with.
void fmt_rename_chosen_format(const std::string& key, const std::string& new_key);
