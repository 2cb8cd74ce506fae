#pragma once
#include "doc/document.h"
#include "doc/view.h"

// Texts below and beside each other make room. Close ones stay as close as they were, others are only pushed away. What
// stands on a frame or picture stays on it while that has room, else takes it along; at the end of the label those
// above make room, too. Without room for all of them none moves.

// After some have got other letters since `placed`
void geo_keep_lines_apart(const Document& placed, Document& document, View view);
// For a new line that has come below what ends at a height of the view. False: there is no room.
bool geo_make_room_for_line(Document& document, const View& view, int line, int end_above);
// For a line that has lost its letters: the next one takes its place.
void geo_close_line(Document& document, const View& view, int line);
// For a line below another one in its column, when whole lines are missing between them: it takes the place of the last
// of these. False: none is missing, or it is held.
bool geo_close_gap(Document& document, const View& view, int above, int line);
