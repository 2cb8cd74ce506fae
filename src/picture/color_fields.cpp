#include "picture/color_fields.h"

#include "support/gdi.h"
#include "ui/painted_control.h"
#include "ui/painting.h"

static void fill(HDC dc, const RECT& area, COLORREF color)
{
    fill_area(dc, area, color);
    FrameRect(dc, &area, GetSysColorBrush(COLOR_BTNSHADOW));
}

void color_show_swatch(HWND dialog, int control, std::optional<COLORREF> color)
{
    ui_set_painter(GetDlgItem(dialog, control),
                   [=](HDC dc, const RECT& area) { fill(dc, area, color.value_or(RGB(255, 255, 255))); });
}

void color_show_gradient(HWND dialog, int control, const Gradient& gradient)
{
    ui_set_painter(GetDlgItem(dialog, control), [=](HDC dc, const RECT& area) {
        color_paint_gradient_box(dc, area, gradient);
        FrameRect(dc, &area, GetSysColorBrush(COLOR_BTNSHADOW));
    });
}

void color_draw_button(const DRAWITEMSTRUCT& item, COLORREF color)
{
    RECT area = ui_draw_button_face(item.hDC, item.hwndItem, item.itemState & ODS_SELECTED);
    InflateRect(&area, -4, -4);
    fill(item.hDC, area, color);
    if (item.itemState & ODS_FOCUS) {
        InflateRect(&area, 2, 2);
        DrawFocusRect(item.hDC, &area);
    }
}
