#pragma once
#include <windows.h>

#include <string>
#include <vector>

// Tell the user which file could not be read or written, and why when that can be seen. The advice is for one that is
// gone.
void ui_tell_load_error(HWND owner, const std::string& path, const std::string& advice = "");
void ui_tell_save_error(HWND owner, const std::string& path);
std::string why_not_saved(const std::string& path);  // empty when it cannot be seen

bool is_write_protected(const std::string& path);
bool can_write_in(const std::string& folder);  // with a last backslash

// Names for a message, each on a line of its own; of more than so many the first ones.
std::string ui_list_names(const std::vector<std::string>& names, size_t most = 15);
