#include "media/crop_view.h"

#include "kits/imaging/dib_drawing.h"
#include "support/gdi.h"
#include "support/mouse.h"
#include "support/paint_at_once.h"
#include "support/window_class.h"

constexpr const char* window_class = "Capture:Child";

static void paint(HWND window, const CropView& view)
{
    const PaintAtOnce dc(window);
    FillRect(dc, &dc.area(), GetSysColorBrush(COLOR_BTNFACE));
    draw_dib_stretched(dc, view.picture, {0, 0, view.picture.width(), view.picture.height()});
    const UniquePen red(CreatePen(PS_SOLID, 1, RGB(255, 0, 0)));
    const Selected pen(dc, red.get()), brush(dc, GetStockObject(NULL_BRUSH));
    Rectangle(dc, view.frame.left, view.frame.top, view.frame.right, view.frame.bottom);
}

static LPCSTR cursor_for(CropGrip grip)
{
    if (grip.moves())
        return IDC_SIZEALL;
    if (!grip.x || !grip.y)
        return grip.x ? IDC_SIZEWE : IDC_SIZENS;
    return grip.x == grip.y ? IDC_SIZENWSE : IDC_SIZENESW;
}

static void drag_to(HWND window, CropView& view, POINT mouse)
{
    const CropView::Drag& drag = *view.drag;
    view.frame = crop_dragged(drag.frame, drag.grip, {mouse.x - drag.pressed.x, mouse.y - drag.pressed.y}, view.room());
    InvalidateRect(window, nullptr, FALSE);
}

static bool set_cursor(HWND window, const CropView& view)
{
    const auto grip = view.drag ? view.drag->grip : crop_grip_at(view.frame, mouse_point_in(window));
    if (grip)
        SetCursor(LoadCursorA(nullptr, cursor_for(*grip)));
    return grip.has_value();
}

static LRESULT CALLBACK CaptureChildProc(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto* view = reinterpret_cast<CropView*>(GetWindowLongPtrA(window, GWLP_USERDATA));
    if (!view)
        return DefWindowProcA(window, message, wparam, lparam);
    const POINT mouse = mouse_point(lparam);  // of mouse messages
    switch (message) {
    case WM_PAINT:
        return paint(window, *view), 0;
    case WM_ERASEBKGND:
        return TRUE;
    case WM_SETCURSOR:
        if (set_cursor(window, *view))
            return TRUE;
        break;
    case WM_LBUTTONDOWN:
        if (const auto grip = crop_grip_at(view->frame, mouse)) {
            view->drag = {*grip, mouse, view->frame};
            SetCapture(window);
        }
        return 0;
    case WM_MOUSEMOVE:
        if (view->drag)
            drag_to(window, *view, mouse);
        return 0;
    case WM_LBUTTONUP:
        ReleaseCapture();
        return 0;
    case WM_CAPTURECHANGED:
        view->drag.reset();
        return 0;
    }
    return DefWindowProcA(window, message, wparam, lparam);
}

HWND vid_create_crop_window(HWND parent, CropView& view)
{
    register_window_class({.name = window_class, .procedure = CaptureChildProc});
    HWND window = CreateWindowExA(0, window_class, nullptr, WS_CHILD, 0, 0, 0, 0, parent, nullptr, nullptr, nullptr);
    SetWindowLongPtrA(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(&view));
    return window;
}
