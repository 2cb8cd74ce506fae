#include <windowsx.h>

#include "canvas/backdrop.h"
#include "canvas/canvas_state.h"
#include "canvas/mouse.h"
#include "canvas/rulers.h"
#include "canvas/work_windows.h"
#include "geometry/orientation.h"
#include "support/gdi.h"
#include "ui/help.h"

static void paint(HWND desk)
{
    const PaintDc screen(desk);
    const RECT& area = screen.area();
    if (IsRectEmpty(&area))
        return;
    const MemoryDc dc(screen, width_of(area), height_of(area));  // painted whole before it is shown: no flicker
    SetViewportOrgEx(dc, -area.left, -area.top, nullptr);
    canvas_paint_backdrop(dc, area);
    if (!g_canvas.work_hidden) {
        view_draw_rulers(dc);
        const int rulers = g_canvas.rulers_px() - 1;
        IntersectClipRect(dc, rulers, rulers, area.right, area.bottom);
        draw_work_area_border(dc, g_open.view, g_canvas.canvas_corner());
    }
    BitBlt(screen, area.left, area.top, width_of(area), height_of(area), dc, area.left, area.top, SRCCOPY);
}

LRESULT CALLBACK TextMainWinProc(HWND desk, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        paint(desk);
        return 0;
    case WM_HSCROLL:
        canvas_scroll_desk(SB_HORZ, LOWORD(wparam));
        return 0;
    case WM_VSCROLL:
        canvas_scroll_desk(SB_VERT, LOWORD(wparam));
        return 0;
    case WM_MOUSEWHEEL:
        canvas_scroll_desk(SB_VERT, GET_WHEEL_DELTA_WPARAM(wparam) < 0 ? SB_PAGEDOWN : SB_PAGEUP);
        return 0;
    case WM_LBUTTONDOWN:
        canvas_press_beside();
        return 0;
    case WM_LBUTTONUP:
        canvas_release_outside(ReleasedOver::desk);
        return 0;
    case WM_RBUTTONDOWN:
        canvas_show_object_menu();
        return 0;
    case WM_HELP:
        help_show_topic(desk, "Firma.htm");
        return 0;
    }
    return DefWindowProcA(desk, message, wparam, lparam);
}
