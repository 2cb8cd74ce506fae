#pragma once
#include <windows.h>

#include <string>

// Tell the user which file could not be read or written, and why when that can be seen.
void ui_tell_load_error(HWND owner, const std::string& path);
void ui_tell_save_error(HWND owner, const std::string& path);

bool can_write_in(const std::string& folder);  // with a last backslash
