#pragma once
#include <windows.h>

// Small windows with the buttons of one group of commands. At most one is open, at the place where the user left the
// last one. It hides while a dialog is open.
void tb_register_tool_window();
void tb_open_tool_window(int command);  // that of the command, in place of the one before; most have none
void tb_show_tool_window(bool shown);   // for a time; one that the user has closed stays away
void tb_show_tool_window_states();      // of its buttons

// The tools of the picture editor. Opening it again shows another colour of the pen.
void tb_open_paint_palette();
void tb_close_tool_window();
