#pragma once
#include <windows.h>

#include "doc/element_record.h"
#include "doc/view.h"

// A text whose outline is bent between two curves, into a box on the device and turned by quarter turns. It is drawn as
// a path, sharp on every device.
void text_draw_text_shape(HDC dc, const View& view, const ElementRecord& element, const RECT& box, int angle);

// The text laid along a line that was drawn by hand: it takes the line's place and the text's look.
ElementRecord text_make_shape_from_freehand_line(const ElementRecord& text, const ElementRecord& line, int text_height);
