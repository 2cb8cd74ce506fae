#include <windowsx.h>

#include "canvas/canvas_state.h"
#include "canvas/keyboard.h"
#include "canvas/mouse.h"
#include "canvas/text_input.h"
#include "canvas/view_aids.h"
#include "canvas/work_windows.h"
#include "render/centring.h"
#include "render/label_painter.h"
#include "support/gdi.h"

static void draw_gesture(HDC dc)
{
    const SavedDc saved(dc);
    SetROP2(dc, R2_NOT);
    SelectObject(dc, GetStockObject(BLACK_PEN));
    SelectObject(dc, GetStockObject(NULL_BRUSH));
    g_canvas.gesture->draw(dc);
}

static void paint_label(HWND canvas)
{
    const PaintDc dc(canvas);
    const RECT& area = dc.area();
    if (IsRectEmpty(&area))
        return;
    geo_settle_elements(g_open.document, g_open.document.elements());

    const MemoryDc label(dc, width_of(area), height_of(area));  // painted whole before it is shown: no flicker
    SetViewportOrgEx(label, -area.left, -area.top, nullptr);
    LabelMarks marks;
    marks.selection = g_open.selection;
    marks.scale_tool = g_canvas.mode == ToolMode::scale_tool;
    marks.filling_in = g_canvas.filling_in;
    marks.draw_aids = view_draw_aids;
    draw_label(label, g_open.scene(), marks);
    if (g_canvas.gesture)
        draw_gesture(label);
    BitBlt(dc, area.left, area.top, width_of(area), height_of(area), label, area.left, area.top, SRCCOPY);
}

LRESULT CALLBACK TextChildProc(HWND canvas, UINT message, WPARAM wparam, LPARAM lparam)
{
    const POINT pointer = {GET_X_LPARAM(lparam), GET_Y_LPARAM(lparam)};  // of mouse messages
    switch (message) {
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        paint_label(canvas);
        return 0;
    case WM_SETCURSOR:
        if (LOWORD(lparam) == HTCLIENT && canvas_set_cursor())
            return 1;
        break;
    case WM_MOUSEMOVE:
        canvas_mouse_move(pointer);
        return 0;
    case WM_LBUTTONDOWN:
        canvas_mouse_press(pointer);
        return 0;
    case WM_LBUTTONUP:
        canvas_mouse_release(pointer);
        return 0;
    case WM_LBUTTONDBLCLK:
        canvas_mouse_double_click(pointer);
        return 0;
    case WM_RBUTTONDOWN:
        canvas_right_press(pointer);
        return 0;
    case WM_RBUTTONUP:
        canvas_right_release(pointer);
        return 0;
    case WM_MOUSELEAVE:
        canvas_mouse_leave();
        return 0;
    case WM_CAPTURECHANGED:
        canvas_mouse_lost();
        return 0;
    case WM_KEYDOWN:
        canvas_key_down(wparam);
        return 0;
    case WM_KEYUP:
        canvas_key_up(wparam);
        return 0;
    case WM_CHAR:
        canvas_type_character(static_cast<char>(wparam));
        return 0;
    }
    return DefWindowProcA(canvas, message, wparam, lparam);
}
