#pragma once
#include <windows.h>

// Distances between the selected elements and from the label's edges. What the user takes over is seen at once; all
// together is one step of undo.
enum class SpacingPage { lines, edges, gap };
void text_show_spacing_sheet(HWND owner, SpacingPage first_page);
