#pragma once
#include <windows.h>

// Enter does in a list what a double click does, also where the dialog has a button for Enter.
void ui_let_enter_open(HWND list);
