#include "canvas/canvas_state.h"
#include "canvas/mouse.h"
#include "canvas/rulers.h"
#include "canvas/work_windows.h"
#include "render/orientation.h"
#include "support/gdi.h"

static void paint_desk(HWND desk)
{
    const PaintDc dc(desk);
    if (g_canvas.work_hidden)
        return;
    view_draw_rulers(dc);
    draw_work_area_border(dc, g_open.view, g_canvas.canvas_corner());
}

LRESULT CALLBACK TextMainWinProc(HWND desk, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_PAINT:
        paint_desk(desk);
        return 0;
    case WM_HSCROLL:
        canvas_scroll_desk(SB_HORZ, LOWORD(wparam));
        return 0;
    case WM_VSCROLL:
        canvas_scroll_desk(SB_VERT, LOWORD(wparam));
        return 0;
    case WM_MOUSEWHEEL:
        canvas_scroll_desk(SB_VERT, static_cast<short>(HIWORD(wparam)) < 0 ? SB_PAGEDOWN : SB_PAGEUP);
        return 0;
    case WM_LBUTTONUP:
        canvas_release_outside(ReleasedOver::desk);
        return 0;
    }
    return DefWindowProcA(desk, message, wparam, lparam);
}
