#pragma once
#include "geometry/selection_box.h"

// Elements are drawn in their order. These move the selected ones to an end of it, where they stay in the order that
// they had among themselves; the selection is then where they are.
void geo_send_selection_to_back(Elements& elements, Selection& selection);  // the label's background stays below them
void geo_bring_selection_to_front(Elements& elements, Selection& selection);

// Puts the elements into another order, given as their present indices. Partners find each other again.
void geo_reorder(Elements& elements, Selection& selection, const std::vector<int>& order);
