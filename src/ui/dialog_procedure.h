#pragma once
#include "ui/dialog_look.h"

inline bool leaves_notices(HWND, NMHDR&) { return false; }

// The procedure of a dialog that sets itself up and then answers its controls: dialog_procedure<look, set_up,
// on_command>. A focus that it sets at the start stays; notifications that it does not answer go on to the system.
template <const DialogLook& look, void (*set_up)(HWND dialog), void (*on_command)(HWND dialog, int control, int notice),
          bool (*on_notice)(HWND dialog, NMHDR& notice) = leaves_notices>
INT_PTR CALLBACK dialog_procedure(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    switch (message) {
    case WM_INITDIALOG:
        set_up(dialog);
        return !IsChild(dialog, GetFocus());
    case WM_COMMAND:
        on_command(dialog, LOWORD(wparam), HIWORD(wparam));
        return TRUE;
    case WM_NOTIFY:
        return on_notice(dialog, *reinterpret_cast<NMHDR*>(lparam));
    }
    return FALSE;
}
