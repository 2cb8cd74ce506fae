#pragma once
#include <windows.h>

#include <string>

// The line of a dialog, a grid control, that tells the sheet in use.
void fmt_show_format_strip(HWND grid, const std::string& format_name);
