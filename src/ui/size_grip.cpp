#include <windows.h>

#include <commctrl.h>

#include "support/gdi.h"
#include "support/mouse.h"
#include "ui/dialog_parts.h"

static RECT place_of_grip(HWND window)
{
    const int size = GetSystemMetrics(SM_CXVSCROLL);
    RECT room;
    GetClientRect(window, &room);
    return {room.right - size, room.bottom - size, room.right, room.bottom};
}

static LRESULT CALLBACK grip_proc(HWND window, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR id, DWORD_PTR)
{
    const LRESULT result = DefSubclassProc(window, message, wparam, lparam);
    RECT grip = place_of_grip(window);
    if (message == WM_PAINT) {
        DrawFrameControl(WindowDc(window), &grip, DFC_SCROLL, DFCS_SCROLLSIZEGRIP);
    } else if (message == WM_NCHITTEST && result == HTCLIENT) {
        POINT mouse = mouse_point(lparam);
        ScreenToClient(window, &mouse);
        if (PtInRect(&grip, mouse))
            return HTBOTTOMRIGHT;
    } else if (message == WM_NCDESTROY) {
        RemoveWindowSubclass(window, grip_proc, id);
    }
    return result;
}

void ui_add_size_grip(HWND window)
{
    constexpr UINT_PTR grip_subclass = 4;
    SetWindowSubclass(window, grip_proc, grip_subclass, 0);
}
