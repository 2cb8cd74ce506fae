#pragma once
#include <windows.h>

// Keys on the canvas; false: the key means nothing here.
bool canvas_key_down(WPARAM key);
void canvas_key_up(WPARAM key);

void canvas_toggle_select_all();  // F5 and "Alles markieren"
