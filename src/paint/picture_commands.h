#pragma once
#include "paint/picture_window.h"

// The commands of the picture editor that act on the picture on top. Each is a row of the table in the .cpp.
bool pic_is_window_command(int number);
bool pic_is_tool_in_hand(int number);  // the command chooses the tool that the mouse has now
void pic_window_command(PictureWindow& window, int number);

// The user has asked for help in place of the command: shows the page, or forgets the wish for a movie, of which the
// editor has none.
bool pic_show_help_instead(HWND frame, const char* page);
