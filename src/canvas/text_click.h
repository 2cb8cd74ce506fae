#pragma once
#include <windows.h>

#include "geometry/centring.h"

// Clicks on texts. Points are canvas pixels.

// Puts the caret into the text there. Where there is none a new text begins, unless the label is full.
void canvas_text_click(POINT point);
bool canvas_begin_text(POINT point, TextHold hold = {});  // false: the label is full, and the user was told
bool canvas_begin_text_by_click(POINT point);             // beside a database field in its line, and it looks like that

void canvas_split_text(POINT point);  // in two, before the letter there
