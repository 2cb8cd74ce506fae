#pragma once
#include <windows.h>

RECT ui_room_on(HMONITOR screen);  // without the task bar
RECT ui_room_for(HWND window);     // on the screen where its owner is

// Moves a window to where the user has left it, but always onto a screen: one may have been taken away since.
void ui_move_within_reach(HWND window, POINT place);
