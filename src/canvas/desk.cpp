#include "canvas/backdrop.h"
#include "canvas/canvas_state.h"
#include "canvas/mouse.h"
#include "canvas/rulers.h"
#include "canvas/work_windows.h"
#include "render/sheet_picture.h"
#include "support/mouse.h"
#include "support/paint_at_once.h"
#include "support/scrolling.h"
#include "ui/help.h"

static void paint(HWND desk)
{
    const PaintAtOnce dc(desk);
    const RECT& area = dc.area();
    canvas_paint_backdrop(dc, area);
    if (!g_canvas.work_hidden) {
        view_draw_rulers(dc);
        const int rulers = g_canvas.rulers_px() - 1;
        IntersectClipRect(dc, rulers, rulers, area.right, area.bottom);
        RECT label = {0, 0, g_open.view.shown_width_px(), g_open.view.shown_height_px()};
        OffsetRect(&label, g_canvas.canvas_corner().x, g_canvas.canvas_corner().y);
        draw_top_edge(dc, label, g_open.view.orientation, RGB(255, 0, 0));
    }
}

static POINT point_on_canvas(HWND desk, LPARAM place)  // or beside it
{
    POINT point = mouse_point(place);
    MapWindowPoints(desk, g_canvas.canvas, &point, 1);
    return point;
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
        if (const int notches = wheel_notches(wparam))
            canvas_scroll_desk(SB_VERT, notches < 0 ? SB_PAGEDOWN : SB_PAGEUP);
        return 0;
    case WM_LBUTTONDOWN:
        canvas_press_beside(point_on_canvas(desk, lparam), wparam & (MK_CONTROL | MK_SHIFT));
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
