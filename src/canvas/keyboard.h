#pragma once
#include <windows.h>

// Keys on the canvas other than characters. Arrow keys move the selection, or else the caret.
void canvas_key_down(WPARAM key, bool is_repeat);

void canvas_select_next(int step);  // 1 or -1: in the order in which the label is read
