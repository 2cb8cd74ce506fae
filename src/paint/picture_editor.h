#pragma once
#include <windows.h>

#include <functional>
#include <span>
#include <string>

#include "kits/imaging/dib.h"
#include "ui/command_bars.h"

// The picture editor, a window of its own that takes the place of the main window while it is open.

// `hand_back` gets the picture when the user closes the editor with "Schließen ( übernehmen )". It is false when the
// picture could not be stored, of which the user was told: the editor then stays open. False when the file cannot be
// shown; the user was told.
bool app_open_picture_editor(const std::string& path, std::function<bool(const Dib& picture)> hand_back);

bool pic_editor_is_open();             // the main window is hidden then and gets no keys
bool pic_is_editor_key(MSG& message);  // then the key has been obeyed

// How menu, toolbar and palette of the editor show a command; nothing for the items of its windows.
std::optional<CommandState> pic_command_state(int command);
int pic_command_tooltip(int command);                                 // its text, 0 = none
HWND pic_create_toolbar(HWND parent, std::span<const int> commands);  // 0 = a line between buttons
void pic_show_button_states();                                        // of the toolbar

// The palette of its tools is a floating tool window. It sends its commands to the frame and shows g_paint_tools.color.
inline HWND g_hwnd_paint_frame = nullptr;  // made when it is first opened

// What the editor wants of the floating tool windows. They fill it in at start.
struct PaintPalette {
    void (*open)() = [] {};  // again: with the colour of now
    void (*close)() = [] {};
    void (*show)(bool shown) = [](bool) {};
};
extern PaintPalette g_paint_palette;

// Lets the user choose a file for one more window. Filled in at start.
extern std::optional<std::string> (*g_choose_editor_picture)(HWND owner);

// Dialogs of the editor hide the palette for their time.
class PalettePause {
public:
    PalettePause() { g_paint_palette.show(false); }
    ~PalettePause() { g_paint_palette.show(true); }
    PalettePause(const PalettePause&) = delete;
    PalettePause& operator=(const PalettePause&) = delete;
};
