#pragma once
#include <span>

#include "ui/pictures.h"

// A row of flat buttons on top of a dialog, each with its text beside its picture. They send their commands to the
// dialog, at a click or by the keys.
constexpr int help_button = 1038, movie_button = 2038;  // answered by the look of the dialog
struct ToolbarButton {
    int command = 0;  // 0 = a line between buttons; movie_button is there only when there are help movies
    int picture = 0;  // cell of the strip
    int text = 0;     // which of the texts that one string holds, each ended by a zero character
};

struct DialogToolbar {
    UniqueImageList pictures;  // must live as long as the toolbar
    HWND window = nullptr;
};
DialogToolbar ui_add_toolbar(HWND dialog, const char* pictures, int texts, std::span<const ToolbarButton> buttons);
