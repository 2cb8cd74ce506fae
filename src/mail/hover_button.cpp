#include "mail/hover_button.h"

#include <commctrl.h>

#include "support/gdi.h"
#include "ui/dialog_parts.h"
#include "ui/painting.h"

constexpr UINT_PTR subclass_id = 1;
constexpr const char* object_property = "hover button";

static LONG button_type(LONG style) { return style & BS_TYPEMASK; }

void CHoverButton::take_over(HWND button)
{
    constexpr LONG check_box_bit = 2;
    const LONG style = GetWindowLongA(button, GWL_STYLE), type = button_type(style);
    window_ = button;
    is_check_box_ = type & check_box_bit;
    is_default_ = type == BS_DEFPUSHBUTTON;
    SetPropA(button, object_property, this);
    SetWindowSubclass(button, procedure, subclass_id, reinterpret_cast<DWORD_PTR>(this));
    SetWindowLongA(button, GWL_STYLE, (style & ~BS_TYPEMASK) | BS_OWNERDRAW);
    InvalidateRect(button, nullptr, TRUE);
}

void CHoverButton::set_tooltip(const std::string& text)
{
    if (!text.empty())
        ui_add_tooltip(GetParent(window_), GetDlgCtrlID(window_), text);
}

std::optional<INT_PTR> CHoverButton::reflect(UINT message, WPARAM wparam, LPARAM lparam)
{
    const bool is_click = message == WM_COMMAND && HIWORD(wparam) == BN_CLICKED;
    HWND window = message == WM_DRAWITEM ? reinterpret_cast<const DRAWITEMSTRUCT*>(lparam)->hwndItem
                  : is_click             ? reinterpret_cast<HWND>(lparam)
                                         : nullptr;
    const auto self = static_cast<CHoverButton*>(window ? GetPropA(window, object_property) : nullptr);
    if (!self)
        return std::nullopt;
    if (message == WM_DRAWITEM)
        return self->draw(*reinterpret_cast<const DRAWITEMSTRUCT*>(lparam)), TRUE;
    if (self->is_check_box_)
        self->check(!self->checked_);
    return std::nullopt;
}

// ---- Painting

void CHoverButton::draw(const DRAWITEMSTRUCT& item)
{
    pressed_ = (item.itemState & ODS_SELECTED) || checked_;
    focused_ = item.itemState & ODS_FOCUS;
    disabled_ = item.itemState & ODS_DISABLED;

    const SavedDc saved(item.hDC);
    SetBkMode(item.hDC, TRANSPARENT);
    draw_background(item.hDC, item.rcItem);
    draw_border(item.hDC, item.rcItem);
    draw_text(item.hDC, item.rcItem);
    if (focused_) {
        RECT inner = item.rcItem;
        InflateRect(&inner, -3, -3);
        DrawFocusRect(item.hDC, &inner);
    }
}

void CHoverButton::draw_background(HDC dc, const RECT& area)
{
    RECT inner = area;
    if (!flat && (focused_ || is_default_)) {
        FrameRect(dc, &inner, GetSysColorBrush(COLOR_WINDOWFRAME));
        InflateRect(&inner, -1, -1);
    }
    FillRect(dc, &inner, GetSysColorBrush(COLOR_BTNFACE));
}

void CHoverButton::draw_border(HDC dc, const RECT& area)
{
    RECT edge = area;
    if (!flat && pressed_)
        FrameRect(dc, &edge, GetSysColorBrush(COLOR_BTNSHADOW));
    else if (!flat)
        DrawEdge(dc, &edge, EDGE_RAISED, BF_RECT | BF_SOFT);
    else if (draws_border && (pressed_ || hot_))
        DrawEdge(dc, &edge, pressed_ ? BDR_SUNKENOUTER : BDR_RAISEDINNER, BF_RECT);
}

void CHoverButton::draw_text(HDC dc, RECT area)
{
    const std::string caption = ui_get_text(GetParent(window_), GetDlgCtrlID(window_));
    const Selected font(dc, reinterpret_cast<HFONT>(SendMessageA(window_, WM_GETFONT, 0, 0)));
    if (pressed_ && !is_check_box_)
        OffsetRect(&area, 1, 1);
    if (disabled_) {  // embossed
        RECT light = area;
        OffsetRect(&light, 1, 1);
        SetTextColor(dc, GetSysColor(COLOR_BTNHIGHLIGHT));
        ui_draw_centered_text(dc, caption, light);
    }
    SetTextColor(dc, GetSysColor(disabled_ ? COLOR_BTNSHADOW : COLOR_BTNTEXT));
    ui_draw_centered_text(dc, caption, area);
}

// ---- Mouse and keys

void CHoverButton::set_hot(bool hot)
{
    if (hot_ == hot)
        return;
    hot_ = hot;
    InvalidateRect(window_, nullptr, FALSE);
}

void CHoverButton::follow_mouse()
{
    if (!flat || (GetKeyState(VK_LBUTTON) < 0 && !hot_))
        return;
    POINT mouse;
    GetCursorPos(&mouse);
    const bool is_over = WindowFromPoint(mouse) == window_ && (tracks_while_inactive || GetActiveWindow());
    if (is_over && !hot_) {
        TRACKMOUSEEVENT notice = {sizeof notice, TME_LEAVE, window_, 0};
        TrackMouseEvent(&notice);
    }
    set_hot(is_over);
}

void CHoverButton::check(bool checked)
{
    checked_ = checked;
    InvalidateRect(window_, nullptr, FALSE);
}

// A disabled button must not keep the keys.
void CHoverButton::leave_focus()
{
    HWND parent = GetParent(window_);
    if (GetActiveWindow() != GetAncestor(parent, GA_ROOT) || (GetFocus() && GetFocus() != window_))
        return;
    HWND next = GetNextDlgTabItem(parent, window_, FALSE);
    SetFocus(next ? next : parent);
}

LRESULT CALLBACK CHoverButton::procedure(HWND, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR self)
{
    return reinterpret_cast<CHoverButton*>(self)->handle(message, wparam, lparam);
}

LRESULT CHoverButton::handle(UINT message, WPARAM wparam, LPARAM lparam)
{
    const auto usual = [&] { return DefSubclassProc(window_, message, wparam, lparam); };
    switch (message) {
    case WM_NCDESTROY:
        RemovePropA(window_, object_property);
        RemoveWindowSubclass(window_, procedure, subclass_id);
        return usual();
    case WM_GETDLGCODE:
        return usual() | (is_default_ ? DLGC_DEFPUSHBUTTON : DLGC_UNDEFPUSHBUTTON);
    case BM_SETSTYLE:  // the dialog moves its default button; the painting stays
        is_default_ = button_type(static_cast<LONG>(wparam)) == BS_DEFPUSHBUTTON;
        InvalidateRect(window_, nullptr, FALSE);
        return 0;
    case BM_GETCHECK:
        return checked_;
    case BM_SETCHECK:
        if (is_check_box_)
            check(wparam != BST_UNCHECKED);
        return 0;
    case WM_MOUSEMOVE:
        usual();
        follow_mouse();
        return 0;
    case WM_ENABLE:
        if (!wparam)
            leave_focus();
        [[fallthrough]];
    case WM_MOUSELEAVE:
    case WM_KILLFOCUS:
    case WM_CANCELMODE:
        set_hot(false);
        return usual();
    case WM_SETCURSOR:
        if (!cursor_)
            return usual();
        SetCursor(cursor_);
        return TRUE;
    case WM_LBUTTONDBLCLK:
        return SendMessageA(window_, WM_LBUTTONDOWN, wparam, lparam);
    }
    return usual();
}
