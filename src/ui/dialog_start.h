#pragma once
#include <windows.h>

// The first message of a dialog or page goes to a procedure of ours, which knows the record and then leaves the window
// to its own procedure. So a look can also serve the hooks of common dialogs, whose data belongs to the system.
struct DialogStart {
    DLGPROC procedure;
    void* record;
};

inline INT_PTR start_dialog(HWND dialog, const DialogStart& start, WPARAM focus)
{
    const auto record = reinterpret_cast<LPARAM>(start.record);
    SetWindowLongPtrA(dialog, DWLP_USER, record);
    SetWindowLongPtrA(dialog, DWLP_DLGPROC, reinterpret_cast<LONG_PTR>(start.procedure));
    return start.procedure(dialog, WM_INITDIALOG, focus, record);
}
