#pragma once
#include <windows.h>

// Clicks that pick one element. Of several at that point of the canvas the topmost counts.

void canvas_pick_same_size(POINT point);  // the selected elements become as large as that one
void canvas_toggle_lock(POINT point);     // frees a locked element with its group; turned ones are locked as well
void canvas_give_text(POINT point);       // to the dialog that waits for one, see g_canvas.take_text
