#pragma once
#include <windows.h>
#include <windowsx.h>

#include <cstdlib>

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

// The hand jerks when it clicks: a few pixels in a moment are no drag. A clear distance is one, however quick. The
// system tells of moves, too, where the mouse rests.
struct Press {
    POINT at;
    DWORD since = GetTickCount();

    bool is_far_from(POINT pointer, int jerk_px = 4) const
    {
        return std::abs(pointer.x - at.x) > jerk_px || std::abs(pointer.y - at.y) > jerk_px;
    }
    bool is_drag_to(POINT pointer) const
    {
        constexpr DWORD click_ms = 300;
        const bool rests = pointer.x == at.x && pointer.y == at.y;
        return is_far_from(pointer) || (!rests && GetTickCount() - since > click_ms);
    }
    bool is_slip_to(POINT pointer) const  // of who clicks in haste
    {
        constexpr DWORD slip_ms = 200;
        constexpr int slip_px = 10;
        return GetTickCount() - since <= slip_ms && !is_far_from(pointer, slip_px);
    }
};
