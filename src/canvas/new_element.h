#pragma once
#include <optional>

#include "doc/element_record.h"

// What dialogs put on the open label. Each is one step of undo; the element is selected then.

bool canvas_insert_element(ElementRecord element);  // false: the label is full, and the user was told
void canvas_change_element(int index, ElementRecord element);

std::optional<int> canvas_typed_text();  // the text that is being typed, when there is one

// Where a new element begins: at the text being typed, else in the corner of the work area. Label units of the work
// area as it is turned; geo_place_rotated then finds the place on the label.
LabelPoint canvas_new_element_place();
