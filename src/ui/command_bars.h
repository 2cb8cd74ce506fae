#pragma once
#include <functional>
#include <optional>
#include <span>

#include "ui/pictures.h"

// Menus and toolbars. Those of all windows look and behave alike.

struct CommandState {
    bool is_available = true, is_checked = false;
};
using CommandStates = std::function<std::optional<CommandState>(int command)>;  // nothing: not one of the caller's

// What the tables of commands tell of one beside its name.
struct CommandLook {
    int command = 0;
    int picture = -1;  // its cell in the strips of its window, -1 = none
    int tooltip = 0;   // text of the string table, 0 = none
    int acts_as = 0;   // another that does its work, 0 = none
};

struct MenuPicture {
    const char* strip = nullptr;  // none = the item has no picture
    int cell = 0;
};
// For the items of a popup that opens.
void ui_show_menu_states(HMENU popup, const CommandStates& state_of,
                         const std::function<MenuPicture(int command)>& picture_of);

struct CommandButton {
    int command = 0;  // 0 = a line between buttons
    int picture = 0;  // its place in the list; of a line the width in pixels, 0 = the usual one
};

inline constexpr int button_width_px = 22, button_height_px = 24, toolbar_height_px = 26;

// Writes the key of each command behind it, the first that the table has for it or for the one that it acts as.
void ui_show_menu_keys(
    HMENU popup, HACCEL keys, int (*acting)(int command) = [](int command) { return command; });

// The pictures must live as long as the toolbar.
HWND ui_create_toolbar(HWND parent, const ButtonPictures& pictures, std::span<const CommandButton> buttons);
void ui_show_button_states(HWND toolbar, const CommandStates& state_of);

// For WM_COMMAND of a toolbar's parent. A button sends it in the middle of the click, but the command may replace the
// toolbar. True: it comes again when the click is over.
bool ui_put_off_command(HWND parent, WPARAM wparam, LPARAM lparam);
