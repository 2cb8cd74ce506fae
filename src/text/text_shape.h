#pragma once
#include <windows.h>

#include "doc/element_record.h"

// A text whose outline is bent between two curves, into a box on the device and turned by quarter turns.
void text_draw_text_shape(HDC dc, const ElementRecord& element, const RECT& box, int angle);
