#pragma once
#include "ui/dialog_look.h"

template <class Record>
DialogLook look_in(HWND dialog)  // for records that have a look
{
    return dialog_record<Record>(dialog).look;
}

inline const DialogLook& look_for(HWND, const DialogLook& look) { return look; }
inline DialogLook look_for(HWND dialog, DialogLook (*look)(HWND dialog)) { return look(dialog); }
inline void nothing_to_set_up(HWND) {}
inline bool leaves_notices(HWND, NMHDR&) { return false; }

// The procedure of a dialog or page that sets itself up and then answers its controls: dialog_procedure<look, set_up,
// on_command>. The look may also be a function that chooses it, such as look_in<Record>. A focus that is set at the
// start stays; notifications that are not answered go on to the system. A dialog that answers other messages too does
// so in a procedure of its own and leaves the rest to this one.
template <auto& look, void (*set_up)(HWND dialog), void (*on_command)(HWND dialog, int control, int notice),
          bool (*on_notice)(HWND dialog, NMHDR& notice) = leaves_notices>
INT_PTR CALLBACK dialog_procedure(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look_for(dialog, look), message, wparam, lparam))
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
