#pragma once
#include <windows.h>

#include <optional>

#include "geometry/selection.h"

// Clicks that pick one element. Of several at that point of the canvas the topmost counts.

// Without a tool: selects a picture, barcode or shape there with its group. Elsewhere the caret goes into the text
// there or begins one, and the result is false.
bool canvas_click(POINT point);
std::optional<int> canvas_find_selectable(POINT point);  // what such a click selects
bool canvas_stays_selected_at(POINT point);              // it was selected already

// Something of it, not only a hole; a lost picture counts as whole.
bool canvas_shows_element_at(const Scene& scene, const ElementRecord& element, POINT point);

void canvas_pick_same_size(POINT point);  // the selected elements become as large as that one
void canvas_toggle_lock(POINT point);     // frees a locked element with its group; turned ones are locked as well
void canvas_give_text(POINT point);       // to the dialog that waits for one, see g_canvas.take_text
