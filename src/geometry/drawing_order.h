#pragma once
#include "geometry/selection_box.h"

// Elements are drawn in their order. The selected ones of the edited label go to an end of it, where they stay in the
// order that they had among themselves; the selection is then where they are. On the other labels of a series those
// that are alike go there, too.
enum class DrawnAt { back, front };  // the label's background stays below all others
void geo_change_order(Document& document, Selection& selection, DrawnAt end);

// Puts the elements into another order, given as their present indices. Partners find each other again.
void geo_reorder(Elements& elements, Selection& selection, const std::vector<int>& order);
