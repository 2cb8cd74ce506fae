#pragma once
#include <windows.h>

// What the windows with a menu share.

// F1 and F2 in an open menu ask for help on the highlighted command: it then comes with `help_request` set. Frames pass
// on WM_MENUSELECT and WM_EXITMENULOOP. In dialogs F2 is their movie button; F1 comes to them by itself.
void ui_watch_help_keys();  // once, at the start of the program
void ui_watch_menu(HWND frame, UINT message, WPARAM wparam);

// Shows the tooltip of the button under the pointer. For WM_NOTIFY.
void ui_tell_command(NMHDR& note, int (*tooltip_of)(int command));

// Where no window manager looks after them, a window that becomes active covers even those that it owns: tool windows
// and dialogs beside the label. Elsewhere this changes nothing. For WM_ACTIVATE and after an open list of the frame.
void ui_show_owned_windows_in_front(HWND frame);
