#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// Grid, help points, card centre and register division over the label, as far as they are switched on.
void view_draw_aids(HDC dc, const Scene& scene);

// Places an element by its alignment: on its help line, grid or help points. Elements without one stay.
void view_align_element_to_help_line(const Document& document, ElementRecord& element);
