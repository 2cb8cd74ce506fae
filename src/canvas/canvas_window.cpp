#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/keyboard.h"
#include "canvas/label_picture.h"
#include "canvas/mouse.h"
#include "canvas/text_input.h"
#include "canvas/work_windows.h"
#include "support/foreign_text.h"
#include "support/gdi.h"
#include "support/mouse.h"

static void paint(HWND canvas)
{
    const PaintDc dc(canvas);
    if (!IsRectEmpty(&dc.area()) && !g_canvas.work_hidden)
        canvas_paint_label(dc, dc.area());
}

static void track_pointer(HWND canvas)  // until WM_MOUSELEAVE
{
    TRACKMOUSEEVENT event = {sizeof event, TME_LEAVE, canvas, 0};
    TrackMouseEvent(&event);
}

static bool is_modifier(WPARAM key) { return key == VK_SHIFT || key == VK_CONTROL || key == VK_MENU; }

// The elements that a gesture or a dialog beside the canvas holds must not change under it.
static bool is_busy()
{
    const bool in_gesture = g_canvas.gesture && GetCapture() == g_canvas.canvas;
    if (!in_gesture && !g_canvas.take_text)
        return false;
    MessageBeep(0);
    return true;
}

// The buttons that a message calls held do not tell which one ends the gesture: after a double click that has closed a
// dialog, the left one may stay among them.
static bool begun_by_right_button = false;

LRESULT CALLBACK TextChildProc(HWND canvas, UINT message, WPARAM wparam, LPARAM lparam)
{
    const POINT pointer = mouse_point(lparam);  // of mouse messages
    switch (message) {
    case WM_ERASEBKGND:
        return 1;
    case WM_PAINT:
        paint(canvas);
        return 0;
    case WM_SETCURSOR:
        if (LOWORD(lparam) == HTCLIENT)
            return canvas_set_cursor(mouse_point_in(canvas));
        break;
    case WM_MOUSEMOVE:
        track_pointer(canvas);
        canvas_mouse_move(pointer);
        return 0;
    case WM_LBUTTONDOWN:
        begun_by_right_button = false;
        canvas_mouse_press(pointer, wparam & (MK_CONTROL | MK_SHIFT));
        return 0;
    case WM_LBUTTONUP:
    case WM_RBUTTONUP:
        if (begun_by_right_button == (message == WM_RBUTTONUP))  // else the other button has begun something else
            canvas_mouse_release(pointer);
        return 0;
    case WM_LBUTTONDBLCLK:
        canvas_mouse_double_click(pointer);
        return 0;
    case WM_RBUTTONDOWN:
    case WM_RBUTTONDBLCLK:
        canvas_right_press(pointer);
        begun_by_right_button = g_canvas.gesture != nullptr;
        return 0;
    case WM_MOUSELEAVE:
        canvas_mouse_leave();
        return 0;
    case WM_CAPTURECHANGED:
        begun_by_right_button = false;
        canvas_drop_gesture();
        return 0;
    case WM_KEYDOWN:
        if (wparam == VK_ESCAPE)
            canvas_cancel();
        else if (!is_modifier(wparam) && !is_busy())
            canvas_key_down(wparam, (HIWORD(lparam) & KF_REPEAT) != 0);
        return 0;
    case WM_CHAR:
        if (wparam != VK_ESCAPE && !is_busy())
            for (const char character : take_typed(wparam))
                canvas_type_character(character);
        return 0;
    case WM_KILLFOCUS:
        DestroyCaret();  // before the next window makes its own
        return 0;
    case WM_SETFOCUS:
    case WM_SIZE:
        canvas_update_caret();
        return 0;
    }
    return DefWindowProcW(canvas, message, wparam, lparam);
}
