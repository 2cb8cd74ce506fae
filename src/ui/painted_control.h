#pragma once
#include <windows.h>

#include <functional>

// Lets a static control show what a function paints into its client area, on the ground of dialogs. Again: another one.
void ui_set_painter(HWND control, std::function<void(HDC dc, const RECT& area)> paint);
