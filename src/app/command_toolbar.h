#pragma once
#include <span>

#include "ui/pictures.h"

// Toolbars whose buttons run commands: the main one and those of the floating tool windows look and behave alike.
struct CommandButton {
    int command = 0;  // 0 = a line between buttons
    int picture = 0;  // its place in the list; of a line the width in pixels, 0 = the usual one
};

struct ButtonPictures {  // must live as long as the toolbar
    UniqueImageList usual, greyed;
};

inline constexpr int button_width_px = 22, button_height_px = 24;

HWND tb_create_command_toolbar(HWND parent, const ButtonPictures& pictures, std::span<const CommandButton> buttons);
void tb_show_command_states(HWND toolbar);  // buttons are greyed and pressed in as the items of the menus are

// What their parents do besides. The first is for WM_NOTIFY: a right click plays the movie of the command.
void tb_play_movie(const NMHDR& note);
bool tb_set_help_cursor();  // while the user asks for the help of a command with the pointer
