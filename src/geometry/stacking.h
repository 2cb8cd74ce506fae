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

// The lines of a spine are turned and stand below each other all the same: the view in which such a text is level
View geo_view_to_read(View view, const ElementRecord& text);

// Texts below and beside each other make room. Close ones stay as close as they were, others are only pushed away. What
// stands on a frame or picture stays on it while that has room, else takes it along; at the end of the label those
// above make room, too. Without room for all of them none moves.

// After some have got other letters since `placed`
void geo_keep_lines_apart(const Document& placed, Document& document, View view);
// For a new line that has come below what ends at a height of the view. False: there is no room.
bool geo_make_room_for_line(Document& document, const View& view, int line, int end_above);

int geo_get_highest(const Document& document, const View& view, const Selection& selection);

// Each to the nearer edge of the label or its work area
bool geo_move_to_edges(Document& document, const View& view, const Selection& selection, SeenAxis axis, int distance);
