#pragma once
#include <windows.h>

#include <vector>

#include "formats/sheet_format.h"

struct CutMark {  // pixels from the corner of the sheet
    int x1, y1, x2, y2;
    bool operator==(const CutMark&) const = default;
};

// The marks along which a printed sheet is cut: they stay 5 mm away from labels and parts and run to the sheet's edge.
// A back side gets only the vertical ones, sheets whose labels do not lie in rows get none.
std::vector<CutMark> cut_marks(const SheetFormat& format, double px_per_mm, bool back_side = false);
void draw_cut_marks(HDC dc, const std::vector<CutMark>& marks, POINT sheet = {0, 0});
