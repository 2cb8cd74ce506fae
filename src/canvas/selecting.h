#pragma once
#include <windows.h>

#include "render/selection_box.h"

// What is selected in the open label from now on. A single element becomes the current one, and new texts look like it
// when it is a text. The caret goes.
void canvas_select(Selection selection);

bool canvas_is_on_selection(POINT point);  // canvas pixels
void canvas_drop_empty_text();             // the last element when nothing was typed into it
