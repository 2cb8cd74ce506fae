#include "ui/main_window.h"

#include <commctrl.h>

#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

static LRESULT CALLBACK go_with_owner(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam, UINT_PTR,
                                      DWORD_PTR section)
{
    if (message == WM_DESTROY) {
        ui_save_window_to_ini(dialog, reinterpret_cast<const char*>(section));
        g_modeless_dialog = nullptr;
    }
    if (message == WM_ENABLE)
        EnableWindow(GetWindow(dialog, GW_OWNER), wparam);
    return DefSubclassProc(dialog, message, wparam, lparam);
}

void ui_open_modeless_dialog(HWND owner, const char* dialog, DLGPROC procedure, const char* section)
{
    g_modeless_dialog = open_dialog(owner, dialog, procedure);
    SetWindowSubclass(g_modeless_dialog, go_with_owner, 1, reinterpret_cast<DWORD_PTR>(section));
    ui_place_window_from_ini(g_modeless_dialog, section);
    ShowWindow(g_modeless_dialog, SW_SHOW);
}
