#pragma once
#include <windows.h>

// The main window. Commands give it to their dialogs as the owner.
inline HWND g_hwnd_main = nullptr;

// The one window that may be open beside it without being modal. It gets its keys before the menus do.
inline HWND g_modeless_dialog = nullptr;

// Both work on the open label: when a message or a modal dialog of one is open, the other rests, too. It opens beside
// the label, and then where the user has left it: `section` of the program's settings keeps the place.
void ui_open_modeless_dialog(HWND owner, const char* dialog, DLGPROC procedure, const char* section);

// For commands that would open another: true when there is one, which then has the focus.
inline bool ui_back_to_modeless_dialog()
{
    if (g_modeless_dialog)
        SetFocus(g_modeless_dialog);
    return g_modeless_dialog != nullptr;
}

// Runs a command of the menus by its number, as if the user had chosen it. Returns when it is done.
inline void ui_run_command(int number) { SendMessageA(g_hwnd_main, WM_COMMAND, static_cast<WPARAM>(number), 0); }
