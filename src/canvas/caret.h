#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// The caret in the text of the current element, where letters come that are typed (canvas/text_input.h)

bool canvas_takes_letters(const ElementRecord& element);  // straight texts; in a form that is filled in its edit boxes
ElementRecord* canvas_edited_text();                      // none: there is no caret

void canvas_show_caret_at(int index);  // scrolls there
void canvas_update_caret();            // the canvas got or lost the focus, or shows the text elsewhere
POINT canvas_caret_place(const Scene& scene, const ElementRecord& text, int caret_index);  // on the canvas
int canvas_caret_nearest(const Scene& scene, const ElementRecord& text, POINT point);      // between which letters
