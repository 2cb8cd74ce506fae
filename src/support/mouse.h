#pragma once
#include <windows.h>
#include <windowsx.h>

// The place that a mouse message or GetMessagePos tells
inline POINT mouse_point(LPARAM place) { return {GET_X_LPARAM(place), GET_Y_LPARAM(place)}; }

// Where the mouse is now, seen from the client area of a window
inline POINT mouse_point_in(HWND window)
{
    POINT point = {};
    GetCursorPos(&point);
    ScreenToClient(window, &point);
    return point;
}
