#pragma once
#include <windows.h>

#include "geometry/selection_box.h"

// What is selected in the open label from now on. A single element becomes the current one, and new texts look like it
// when it is a text. The caret goes.
void canvas_select(Selection selection);

// What was just dropped or drawn is selected as well, but nobody has marked it: the first mark takes its place.
void canvas_select_dropped(Selection selection);

// Nor what a press into a text has taken along, be it that the mouse slipped: typing goes on in that text.
void canvas_select_dragged(Selection selection);
bool canvas_is_dragged_selected();

// Asks whether what comes takes the place of what is selected. "Nein": nothing is selected any more, and it comes
// beside that. False: the user has cancelled.
bool canvas_ask_to_replace_selected(HWND owner, int question);

void canvas_mark(POINT point);  // with the right button: the element there comes or goes

Selection canvas_all_elements();  // as far as they lie in the work area, without the label's background

bool canvas_is_on_selection(POINT point);  // canvas pixels

// Scales the selected elements, or those of one group, about a point of the canvas.
void canvas_scale_selection(double factor, POINT pivot, int group = 0);
Elements canvas_scaled_selection(double factor, POINT pivot, int group = 0);  // all of the label, as they would be
