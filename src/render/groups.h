#pragma once
#include "doc/document.h"

// Moves an element with all that belongs to its place: ends of lines, the uncut picture. Label units
void geo_move_element(ElementRecord& element, int right, int down);

// Brings the other members of an element's group to their places beside it. The element is the one of the group that
// lies leftmost or topmost.
void geo_move_group_members(Elements& elements, const ElementRecord& element);
