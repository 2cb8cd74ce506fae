#pragma once
#include "doc/document.h"

// A series has one element on each label of the sheet, all with the same link number. These carry a change of the one
// on the current label to the others.
void canvas_propagate_font(Document& document, const ElementRecord& element);  // with its colours
void canvas_propagate_flags(Document& document, const ElementRecord& element);
void canvas_propagate_colors(Document& document, const ElementRecord& element);
void canvas_propagate_position(Document& document, const ElementRecord& element);
void canvas_propagate_rotation(Document& document, const ElementRecord& element);  // with the position

void canvas_delete_copies_on_labels(Document& document, const ElementRecord& element);

// Takes an element away; partners of paired fields find each other again.
void doc_remove_element(Elements& elements, int index);
