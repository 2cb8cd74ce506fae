#pragma once
#include <windows.h>

// The user types measures for the selected elements. Each change that he takes over is seen at once; all together are
// one step of undo.
void pic_show_size_dialog(HWND owner);
void geo_show_placement_dialog(HWND owner);  // with the place
