#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// Many products have folds, holes, windows or cut contours that a layout must respect. They are shown on the work area
// and never printed. What each has stands in data/products-marks.tsv; one engine places, turns and draws it.

void draw_guide_marks(HDC dc, const Scene& scene, bool below_elements);
// The largest panel between folds and holes, as it is seen; pixels of the view. Of equal ones it is the last: what lies
// above the fold of a standing card is on its head.
RECT ovl_get_front(const Scene& scene);
// On a small picture of the sheet; `label` is the label's box there.
void draw_guide_marks_preview(HDC dc, const SheetFormat& format, const RECT& label);
