#pragma once
#include "doc/document.h"
#include "doc/view.h"
#include "geometry/aligning.h"

// Places selected elements one below the other, as they are seen, and at the edges of the label. Members of a group and
// paired fields move together, and so does what stands beside each other. Measures are label units. False, and nothing
// has moved: they have no room.

enum class StackFrom { top, bottom };  // which of them stays where it is

// Always the same from the top of one to the top of the next
bool geo_stack_by_lines(Document& document, const View& view, const Selection& selection, int line, StackFrom from);
// Always the same between the end of one and the start of the next; those that all lie in one row stay in it.
bool geo_stack_with_gap(Document& document, const View& view, const Selection& selection, int gap);

int geo_get_highest(const Document& document, const View& view, const Selection& selection);

// Each to the nearer edge of the label or its work area
bool geo_move_to_edges(Document& document, const View& view, const Selection& selection, SeenAxis axis, int distance);
