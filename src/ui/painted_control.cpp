#include "ui/painted_control.h"

#include <commctrl.h>

#include "support/paint_at_once.h"

using Painter = std::function<void(HDC, const RECT&)>;
constexpr const char* painter_property = "painter";

static LRESULT CALLBACK paint_control(HWND control, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR id,
                                      DWORD_PTR data)
{
    auto* painter = reinterpret_cast<Painter*>(data);
    if (message == WM_NCDESTROY) {
        RemoveWindowSubclass(control, paint_control, id);
        RemovePropA(control, painter_property);
        delete painter;
    } else if (message == WM_PAINT) {
        const PaintAtOnce dc(control);
        FillRect(dc, &dc.area(), GetSysColorBrush(COLOR_BTNFACE));
        (*painter)(dc, dc.area());
        return 0;
    } else if (message == WM_ERASEBKGND) {
        return TRUE;
    }
    return DefSubclassProc(control, message, wparam, lparam);
}

void ui_set_painter(HWND control, Painter paint)
{
    if (auto* painter = static_cast<Painter*>(GetPropA(control, painter_property))) {
        *painter = std::move(paint);
    } else {
        painter = new Painter(std::move(paint));
        SetPropA(control, painter_property, painter);
        SetWindowSubclass(control, paint_control, 0, reinterpret_cast<DWORD_PTR>(painter));
    }
    InvalidateRect(control, nullptr, FALSE);
}
