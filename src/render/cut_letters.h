#pragma once
#include "doc/document.h"

// How far letters and bars reach beyond the edge of a label that is no rectangle, measured towards its middle, or into
// its hole; label units. 0 on others, and for pictures, shapes, names of columns and what may leave the label.
int draw_find_cut_letters(const Document& label, const Elements& elements, const ElementRecord& element);
