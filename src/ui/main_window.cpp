#include "ui/main_window.h"

#include <commctrl.h>

#include "ui/dialog_look.h"

static LRESULT CALLBACK go_with_owner(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR, DWORD_PTR)
{
    if (message == WM_DESTROY)
        g_modeless_dialog = nullptr;
    if (message == WM_ENABLE)
        EnableWindow(GetWindow(dialog, GW_OWNER), wparam);
    return DefSubclassProc(dialog, message, wparam, lparam);
}

void ui_open_modeless_dialog(HWND owner, const char* dialog, DLGPROC procedure)
{
    g_modeless_dialog = open_dialog(owner, dialog, procedure);
    SetWindowSubclass(g_modeless_dialog, go_with_owner, 1, 0);
}
