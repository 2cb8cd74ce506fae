#pragma once
#include <windows.h>

// Whether menus, keys and buttons offer a command for the open document, and whether a menu shows a check mark. A key
// also reaches a command for which the selection is wrong: it then tells what must be selected.
bool app_command_available(int number, bool by_key = false);
bool app_command_checked(int number);

// Pictures, greyed and checked items and the recent files are set whenever a popup is about to open or a key asks
// whether its item is greyed. So nobody has to tell the menus what has changed.
void app_prepare_popup(HMENU popup);
bool app_run_command_of_key(MSG& message);  // false: it is none

void app_leave_out_missing_pages(HMENU menu);  // commands for which no address has been set up

void app_show_context_menu(POINT screen);  // the object menu
