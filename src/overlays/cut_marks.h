#pragma once
#include <windows.h>

#include <vector>

#include "overlays/sheet_rules.h"

struct CutMark {  // pixels from the corner of the sheet
    int x1, y1, x2, y2;
    bool operator==(const CutMark&) const = default;
};

// The marks along which a printed sheet is cut: they stay 5 mm away from labels and parts, less in narrow margins, and
// run to the sheet's edge. A back side gets only the vertical ones, behind those of the front; sheets whose labels do
// not lie in rows get none.
std::vector<CutMark> cut_marks(const SheetFormat& format, const SheetView& sheet);
void draw_cut_marks(HDC dc, const SheetFormat& format, const SheetView& sheet);
