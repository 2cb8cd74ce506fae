#pragma once
#include <windows.h>

// Where the contents of a window go when the user has acted on its scroll bar (WM_VSCROLL, WM_HSCROLL). The caller
// keeps that within what can be shown. A page is as much as is seen, if no other step is given.
int scrolled_position(HWND window, int bar, int action, int line, int page = 0);

// By how many notches the wheel is turned with this WM_MOUSEWHEEL, upwards above 0. Touchpads tell of small parts of
// one, which add up.
int wheel_notches(WPARAM wparam);
