#pragma once
#include <windows.h>

#include <string>

// Labels of the open sheet written as single labels into that folder: one that the user picks on a picture of the
// sheet, or all that hold something. False when nothing was written.
bool file_save_selection(HWND owner, const std::string& folder, const std::string& suggested_name);
