#include <string>

#include "ui/painting.h"
#include "ui/shaded_surface.h"

constexpr COLORREF black = RGB(0, 0, 0), disabled_grey = RGB(144, 144, 144), focus_pink = RGB(200, 111, 175);

void ui_draw_centered_text(HDC dc, const std::string& text, const RECT& area)
{
    RECT block = {0, 0, width_of(area), 0};
    DrawTextA(dc, text.c_str(), -1, &block, DT_CENTER | DT_WORDBREAK | DT_CALCRECT);
    const int height = block.bottom;
    block = area;
    block.top += (height_of(area) - height) / 2;
    DrawTextA(dc, text.c_str(), -1, &block, DT_CENTER | DT_WORDBREAK);
}

RECT ui_draw_button_face(HDC dc, HWND button, bool pressed)
{
    constexpr int corner_px = 5;
    RECT area;
    GetClientRect(button, &area);
    const LRESULT background =
        SendMessageA(GetParent(button), WM_CTLCOLORBTN, reinterpret_cast<WPARAM>(dc), reinterpret_cast<LPARAM>(button));
    FillRect(dc, &area, reinterpret_cast<HBRUSH>(background));
    const UniqueRegion round(CreateRoundRectRgn(0, 0, area.right + 1, area.bottom + 1, corner_px, corner_px));
    SelectClipRgn(dc, round.get());
    if (IsWindowEnabled(button))  // grey on grey is hard to read
        shaded_surface(Shade::soft_button, 1, area.right, area.bottom).draw(dc, 0, 0);
    SelectClipRgn(dc, nullptr);

    const UniquePen border(CreatePen(PS_SOLID, 1, GetSysColor(pressed ? COLOR_BTNTEXT : COLOR_BTNSHADOW)));
    const Selected pen(dc, border.get()), hollow(dc, GetStockObject(NULL_BRUSH));
    RoundRect(dc, 0, 0, area.right, area.bottom, corner_px, corner_px);
    if (pressed)
        OffsetRect(&area, 1, 1);
    return area;
}

void ui_draw_button_focus(const DRAWITEMSTRUCT& item)
{
    if (!(item.itemState & ODS_FOCUS))
        return;
    const UniquePen dotted(CreatePen(PS_DOT, 1, focus_pink));
    const Selected pen(item.hDC, dotted.get()), hollow(item.hDC, GetStockObject(NULL_BRUSH));
    Rectangle(item.hDC, 2, 2, item.rcItem.right - 2, item.rcItem.bottom - 2);
}

void ui_draw_gradient_button(const DRAWITEMSTRUCT& item, const UiText& caption)
{
    if (IsRectEmpty(&item.rcItem))
        return;
    const SavedDc saved(item.hDC);
    const RECT area = ui_draw_button_face(item.hDC, item.hwndItem, item.itemState & ODS_SELECTED);
    const Selected font(item.hDC, reinterpret_cast<HFONT>(SendMessageA(item.hwndItem, WM_GETFONT, 0, 0)));
    SetBkMode(item.hDC, TRANSPARENT);
    SetTextColor(item.hDC, item.itemState & ODS_DISABLED ? disabled_grey : black);
    ui_draw_centered_text(item.hDC, caption.value, area);
    ui_draw_button_focus(item);
}
