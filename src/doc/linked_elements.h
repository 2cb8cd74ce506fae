#pragma once
#include "doc/document.h"

// Running numbers, month and register series have an element on each label of the sheet, all with one link number.
bool ser_is_spread(const ElementRecord& element);

// These carry a change of the one on the current label to the others. Elements that are not spread have no others.
void canvas_propagate_font(Document& document, const ElementRecord& element);  // its colours, effects and position, too
void canvas_propagate_flags(Document& document, const ElementRecord& element);  // not its group
void canvas_propagate_colors(Document& document, const ElementRecord& element);
void canvas_propagate_position(Document& document, const ElementRecord& element);  // with the line that it lies on
void canvas_propagate_rotation(Document& document, const ElementRecord& element);  // mirroring and position, too

void canvas_delete_copies_on_labels(Document& document, const ElementRecord& element);

// Takes an element away; partners of paired fields find each other again.
void doc_remove_element(Elements& elements, int index);
