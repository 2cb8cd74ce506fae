#pragma once
#include <windows.h>

// Asks for an angle and turns the selected elements to it, each about its middle. One that would leave the label is
// moved back onto it when the user agrees; else he chooses again.
void canvas_rotate_selection_by_angle(HWND owner);
