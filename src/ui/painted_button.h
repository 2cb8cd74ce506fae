#pragma once
#include <windows.h>

// Owner-drawn buttons that behave as plain ones.
bool is_painted_button(HWND control);
void set_up_painted_button(HWND button);
