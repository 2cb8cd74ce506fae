#pragma once
#include <windows.h>

#include <vector>

// What a part of a window does when the user sizes it
enum class Follow {
    grows,        // takes the new room
    stays_below,  // moves down
    widens,       // moves down and reaches as far to the right as before
    corner,       // moves down and to the right
};
struct GrowingPart {
    HWND window;
    Follow how;
};

// The user can make the window larger than it is now. Parts may be added later: they are where they would be if nothing
// had grown yet.
void ui_let_grow(HWND window, const std::vector<GrowingPart>& parts);
