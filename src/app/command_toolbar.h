#pragma once
#include <vector>

#include "ui/command_bars.h"

// What the toolbars of the main window have besides: the main one and those of the floating tool windows.
std::vector<CommandButton> tb_command_buttons(std::span<const int> commands);  // 0 = a line between buttons
ButtonPictures tb_load_command_pictures();
void tb_show_command_states(HWND toolbar);  // buttons are greyed and pressed in as the items of the menus are

// For WM_NOTIFY of their parents: a right click plays the movie of the command.
void tb_play_movie(const NMHDR& note);
bool tb_set_help_cursor();  // while the user asks for the help of a command with the pointer
