#pragma once
#include <windows.h>

// Whether menus, keys and buttons offer a command for the open document, and whether a menu shows a check mark.
bool app_command_available(int number);
bool app_command_checked(int number);

// Pictures, greyed and checked items and the recent files are set whenever a popup is about to open or a key asks
// whether its item is greyed. So nobody has to tell the menus what has changed.
void app_prepare_popup(HMENU popup);

void app_show_context_menu(POINT screen);  // the object menu
