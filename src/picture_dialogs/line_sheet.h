#pragma once
#include <windows.h>

// The sheet for lines, shapes and polygons. With shapes selected it changes them while the user looks on; else it
// chooses what is drawn next, as the menu command says, and hands its tool to the mouse.
void shape_show_line_sheet(HWND owner, int command);

void shape_show_line_width_dialog(HWND owner);  // width and filling alone
