#include "kits/tabs/tabs.h"

#include <commctrl.h>

#include "support/gdi.h"
#include "support/window_class.h"

// A frame round the system's tab control, which draws and is used as everywhere in Windows.

static const char* const class_name = "fpTabPro3220";
static constexpr int id_control = 1;
static constexpr COLORREF active_blue = RGB(0, 0, 255);

static HWND control_of(HWND tabs) { return GetDlgItem(tabs, id_control); }

// The tab that the parent was last told of lies in the window's own word, one higher.
static void tell_parent(HWND tabs, int tab)
{
    const int before = tabs_active(tabs);
    if (tab == before)
        return;
    SetWindowLongA(tabs, 0, tab + 1);
    HWND parent = GetParent(tabs);
    if (before >= 0)
        SendMessageA(parent, tab_left, before, tab);
    SendMessageA(parent, tab_activated, tab, before);
}

static void draw_caption(const DRAWITEMSTRUCT& item)
{
    char caption[64];
    TCITEMA tab{};
    tab.mask = TCIF_TEXT;
    tab.pszText = caption;
    tab.cchTextMax = sizeof caption;
    SendMessageA(item.hwndItem, TCM_GETITEMA, item.itemID, reinterpret_cast<LPARAM>(&tab));

    SavedDc saved(item.hDC);
    SetBkMode(item.hDC, TRANSPARENT);
    SetTextColor(item.hDC, item.itemState & ODS_SELECTED ? active_blue : GetSysColor(COLOR_BTNTEXT));
    RECT area = item.rcItem;
    DrawTextA(item.hDC, caption, -1, &area, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
}

static LRESULT CALLBACK tabs_proc(HWND tabs, UINT message, WPARAM wparam, LPARAM lparam)
{
    switch (message) {
    case WM_SIZE:
        MoveWindow(control_of(tabs), 0, 0, LOWORD(lparam), HIWORD(lparam), TRUE);
        return 0;
    case WM_NOTIFY:
        if (reinterpret_cast<const NMHDR*>(lparam)->code == static_cast<UINT>(TCN_SELCHANGE))
            tell_parent(tabs, static_cast<int>(SendMessageA(control_of(tabs), TCM_GETCURSEL, 0, 0)));
        return 0;
    case WM_DRAWITEM:
        return draw_caption(*reinterpret_cast<const DRAWITEMSTRUCT*>(lparam)), TRUE;
    }
    return DefWindowProcA(tabs, message, wparam, lparam);
}

static void register_class()
{
    register_window_class({.name = class_name,
                           .procedure = tabs_proc,
                           .background = GetSysColorBrush(COLOR_BTNFACE),
                           .own_bytes = sizeof(LONG)});
}

HWND tabs_create(HWND parent, int id, std::span<const char* const> captions)
{
    register_class();
    RECT area;
    GetClientRect(parent, &area);
    HWND tabs =
        CreateWindowExA(WS_EX_CONTROLPARENT, class_name, "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, 0, 0, area.right,
                        area.bottom, parent, reinterpret_cast<HMENU>(static_cast<INT_PTR>(id)), nullptr, nullptr);
    constexpr DWORD style = WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_CLIPSIBLINGS | TCS_OWNERDRAWFIXED | TCS_MULTILINE |
                            TCS_FOCUSNEVER;  // by a click: what is typed after it is meant for the page
    HWND control = CreateWindowExA(0, WC_TABCONTROLA, "", style, 0, 0, area.right, area.bottom, tabs,
                                   reinterpret_cast<HMENU>(id_control), nullptr, nullptr);
    SendMessageA(control, WM_SETFONT, SendMessageA(parent, WM_GETFONT, 0, 0), FALSE);
    SendMessageA(control, TCM_SETPADDING, 0, MAKELPARAM(3, 4));  // ten barcode types in one row
    for (int tab = 0; const char* caption : captions) {
        TCITEMA item{};
        item.mask = TCIF_TEXT;
        item.pszText = const_cast<char*>(caption);
        SendMessageA(control, TCM_INSERTITEMA, tab++, reinterpret_cast<LPARAM>(&item));
    }
    return tabs;
}

void tabs_activate(HWND tabs, int tab)
{
    HWND control = control_of(tabs);
    if (tab < 0 || tab >= SendMessageA(control, TCM_GETITEMCOUNT, 0, 0))
        return;
    SendMessageA(control, TCM_SETCURSEL, tab, 0);
    tell_parent(tabs, tab);
}

bool tabs_turn_page(const MSG& key)
{
    const bool is_asked = key.wParam == VK_TAB || key.wParam == VK_PRIOR || key.wParam == VK_NEXT;
    HWND tabs = is_asked && GetKeyState(VK_CONTROL) < 0 ? key.hwnd : nullptr;
    while (tabs && !is_of_class(tabs, class_name))
        tabs = GetAncestor(tabs, GA_PARENT);
    if (!tabs)
        return false;
    const bool back = key.wParam == VK_PRIOR || (key.wParam == VK_TAB && GetKeyState(VK_SHIFT) < 0);
    const int count = static_cast<int>(SendMessageA(control_of(tabs), TCM_GETITEMCOUNT, 0, 0));
    tabs_activate(tabs, (tabs_active(tabs) + (back ? count - 1 : 1)) % count);
    return true;
}

bool tabs_have_focus(HWND tabs) { return GetFocus() == control_of(tabs); }

int tabs_active(HWND tabs) { return static_cast<int>(GetWindowLongA(tabs, 0)) - 1; }

RECT tabs_page_area(HWND tabs)
{
    RECT area;
    GetClientRect(tabs, &area);
    SendMessageA(control_of(tabs), TCM_ADJUSTRECT, FALSE, reinterpret_cast<LPARAM>(&area));
    return area;
}
