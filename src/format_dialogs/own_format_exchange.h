#pragma once
#include <windows.h>

// Own formats travel between installations in exchange files. In both dialogs the user gathers in the lower list what
// he wants of the upper one.
void fmt_show_own_format_export(HWND owner);
void fmt_show_own_format_import(HWND owner);
