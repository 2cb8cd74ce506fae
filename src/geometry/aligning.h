#pragma once
#include "doc/document.h"
#include "doc/view.h"
#include "geometry/selection_box.h"

// Moves selected elements on the label that is being edited. Directions are those of the work area as it is seen.
// Members of a group and paired fields move together; whatever is fixed or tied to a help line stays with them.
// Database fields stand at that side, or in the middle, with the text of each record.

enum class SeenSide { left, top, right, bottom };
enum class SeenAxis { horizontal, vertical };

void geo_align_selection(Document& document, const View& view, const Selection& selection, SeenSide side);

// To the middle of the label or of its work area: each by itself, or all as they lie to each other. Lines of text,
// barcodes and pictures that would come to lie on each other also stay as they are. The latter gives false, and nothing
// has moved, when they have no room there.
void geo_centre_selection(Document& document, const View& view, const Selection& selection, SeenAxis axis);
bool geo_centre_selection_block(Document& document, const View& view, const Selection& selection, SeenAxis axis);

// By some label units. False, and nothing has moved: one would leave the label or its work area, or none may move.
bool geo_shift_selection(Document& document, const View& view, const Selection& selection, POINT way);

// Fields in the middle stay there when they are moved up or down, not when they are moved aside.
void geo_leave_middle(Document& document, const View& view, const Selection& selection, POINT way);
