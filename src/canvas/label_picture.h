#pragma once
#include <windows.h>

#include "doc/element_record.h"

// The label and over it the outline of the gesture under way. While a gesture runs the label is painted only once and
// then kept, so that the outline follows the pointer however much lies on the label.
void canvas_paint_label(HDC dc, const RECT& area);
void canvas_forget_label_picture();  // something on the label changes

// Who colours a number white on its red circle writes on white paper next: a new text that could not be seen where it
// stands becomes black or white.
void canvas_keep_visible(ElementRecord& text);
