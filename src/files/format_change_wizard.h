#pragma once
#include <windows.h>

// Carries stored labels over to another sheet: the user names both formats and marks the files. The open document
// stays.
void fmt_show_format_change_wizard(HWND owner);
