#pragma once
#include <windows.h>

// Keys on the canvas other than characters. Arrow keys move the selection, or else the caret.
void canvas_key_down(WPARAM key, bool is_repeat);
