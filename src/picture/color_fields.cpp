#include "picture/color_fields.h"

#include <commctrl.h>

#include "support/gdi.h"
#include "ui/painting.h"

constexpr const char* gradient_property = "gradient";

static LRESULT CALLBACK paint_gradient(HWND control, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR id,
                                       DWORD_PTR data)
{
    auto* gradient = reinterpret_cast<Gradient*>(data);
    if (message == WM_NCDESTROY) {
        RemoveWindowSubclass(control, paint_gradient, id);
        RemovePropA(control, gradient_property);
        delete gradient;
    } else if (message == WM_PAINT) {
        const PaintDc dc(control);
        RECT area;
        GetClientRect(control, &area);
        if (gradient->first == gradient->second)
            FillRect(dc, &area, UniqueBrush(CreateSolidBrush(gradient->first)).get());
        else
            color_paint_gradient_box(dc, area, *gradient);
        FrameRect(dc, &area, GetSysColorBrush(COLOR_BTNSHADOW));
        return 0;
    } else if (message == WM_ERASEBKGND) {
        return TRUE;
    }
    return DefSubclassProc(control, message, wparam, lparam);
}

void color_show_gradient(HWND dialog, int control, const Gradient& gradient)
{
    HWND window = GetDlgItem(dialog, control);
    if (auto* shown = static_cast<Gradient*>(GetPropA(window, gradient_property))) {
        *shown = gradient;
    } else {
        auto* first = new Gradient(gradient);
        SetPropA(window, gradient_property, first);
        SetWindowSubclass(window, paint_gradient, 0, reinterpret_cast<DWORD_PTR>(first));
    }
    InvalidateRect(window, nullptr, FALSE);
}

void color_show_swatch(HWND dialog, int control, std::optional<COLORREF> color)
{
    const COLORREF shown = color.value_or(RGB(255, 255, 255));
    color_show_gradient(dialog, control, {shown, shown, Gradient::to_right});
}

static void fill_item(const DRAWITEMSTRUCT& item, RECT area, COLORREF color)
{
    FillRect(item.hDC, &area, UniqueBrush(CreateSolidBrush(color)).get());
    FrameRect(item.hDC, &area, GetSysColorBrush(COLOR_BTNSHADOW));
}

void color_draw_button(const DRAWITEMSTRUCT& item, COLORREF color)
{
    RECT area = ui_draw_button_face(item.hDC, item.hwndItem, item.itemState & ODS_SELECTED);
    InflateRect(&area, -4, -4);
    fill_item(item, area, color);
    if (item.itemState & ODS_FOCUS) {
        InflateRect(&area, 2, 2);
        DrawFocusRect(item.hDC, &area);
    }
}

void color_draw_swatch_item(const DRAWITEMSTRUCT& item)
{
    const bool is_selected = item.itemState & ODS_SELECTED;
    FillRect(item.hDC, &item.rcItem, GetSysColorBrush(is_selected ? COLOR_HIGHLIGHT : COLOR_WINDOW));
    RECT area = item.rcItem;
    InflateRect(&area, -2, -2);
    if (item.itemID != static_cast<UINT>(-1))
        fill_item(item, area, static_cast<COLORREF>(item.itemData));
    if (item.itemState & ODS_FOCUS)
        DrawFocusRect(item.hDC, &item.rcItem);
}
