#pragma once
#include <windows.h>

#include <vector>

// What a part of a window does with new room beside it or below it when the user sizes the window
enum class Follow { stays, moves, grows };
struct GrowingPart {
    HWND window;
    Follow across, down;
};

// The user can make the window larger than it is now. Parts may be added later: they are where they would be if nothing
// had grown yet.
void ui_let_grow(HWND window, const std::vector<GrowingPart>& parts);
