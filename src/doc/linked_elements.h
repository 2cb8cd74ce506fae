#pragma once
#include "doc/document.h"

// A series has one element on each label of the sheet, all with the same link number. These carry a change of the one
// on the current label to the others.
void canvas_propagate_position(Document& document, const ElementRecord& element);
void canvas_propagate_colors(Document& document, const ElementRecord& element);
