#pragma once
#include <windows.h>

#include <functional>
#include <string>

#include "kits/imaging/dib.h"

// The picture editor, a window of its own that takes the place of the main window while it is open.

// `hand_back` gets the picture when the user closes the editor with "Schließen ( übernehmen )". It is false when the
// picture could not be stored, of which the user was told: the editor then stays open. False when the file cannot be
// shown; the user was told.
bool app_open_picture_editor(const std::string& path, std::function<bool(const Dib& picture)> hand_back);

// The palette of its tools is a floating tool window. It sends its commands to the frame.
inline HWND g_hwnd_paint_frame = nullptr;
inline COLORREF g_paint_color = RGB(0, 0, 0);

// What the editor wants of the floating tool windows. They fill it in at start.
struct PaintPalette {
    void (*open)() = [] {};
    void (*show)(bool shown) = [](bool) {};
};
inline PaintPalette g_paint_palette;
