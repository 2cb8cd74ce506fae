#pragma once
#include <windows.h>

// The user's own formats: chosen for a new document, made, changed and deleted. True: a new document is open.
bool fmt_show_own_formats_dialog(HWND owner);
