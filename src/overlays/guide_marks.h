#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// Many products have folds, holes, windows or cut contours that a layout must respect. They are shown on the work area
// and never printed. What each has stands in data/products-marks.tsv; one engine places, turns and draws it.

void draw_guide_marks(HDC dc, const Scene& scene, bool below_elements);
// On a small picture of the sheet; `label` is the label's box there.
void draw_guide_marks_preview(HDC dc, const SheetFormat& format, const RECT& label);
