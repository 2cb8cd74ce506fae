#include "ui/opening_list.h"

#include <commctrl.h>

#include "support/window_class.h"

static void tell_double_click(HWND list)
{
    const HWND dialog = GetParent(list);
    const int control = GetDlgCtrlID(list);
    if (!is_of_class(list, WC_LISTVIEWA)) {
        SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(control, LBN_DBLCLK), reinterpret_cast<LPARAM>(list));
        return;
    }
    NMITEMACTIVATE click = {};
    click.hdr = {list, static_cast<UINT_PTR>(control), static_cast<UINT>(NM_DBLCLK)};
    click.iItem = ListView_GetNextItem(list, -1, LVNI_SELECTED);
    SendMessageA(dialog, WM_NOTIFY, control, reinterpret_cast<LPARAM>(&click));
}

static LRESULT CALLBACK opening_list(HWND list, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    if (wparam == VK_RETURN && message == WM_GETDLGCODE)  // else the dialog presses its button
        return DefSubclassProc(list, message, wparam, lparam) | DLGC_WANTMESSAGE;
    if (wparam == VK_RETURN && message == WM_KEYDOWN)
        return tell_double_click(list), 0;
    if (wparam == VK_RETURN && message == WM_CHAR)
        return 0;
    return DefSubclassProc(list, message, wparam, lparam);
}

void ui_let_enter_open(HWND list)
{
    constexpr UINT_PTR opening_subclass = 7;
    SetWindowSubclass(list, opening_list, opening_subclass, 0);
}
