#include "ui/painted_button.h"

#include <commctrl.h>

bool is_painted_button(HWND control)
{
    return (SendMessageA(control, WM_GETDLGCODE, 0, 0) & DLGC_BUTTON) &&
           (GetWindowLongA(control, GWL_STYLE) & BS_TYPEMASK) == BS_OWNERDRAW;
}

// Enter presses the focused one, a quick second click is a click.
static LRESULT CALLBACK painted_button(HWND button, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    if (message == WM_GETDLGCODE)
        return DLGC_BUTTON | (GetFocus() == button ? DLGC_DEFPUSHBUTTON : DLGC_UNDEFPUSHBUTTON);
    if (message == BM_SETSTYLE)
        return 0;  // the dialog manager would take the painting away
    if (message == WM_LBUTTONDBLCLK)
        message = WM_LBUTTONDOWN;
    return DefSubclassProc(button, message, wparam, lparam);
}

void set_up_painted_button(HWND button) { SetWindowSubclass(button, painted_button, 1, 0); }
