#pragma once
#include <windows.h>

#include <vector>

#include "formats/label_places.h"

// Sheets as they are drawn. Everything that shows, picks or prints a label asks here for its place.

// A sheet as it is drawn somewhere, turned with the work area.
struct SheetView {
    POINT origin = {0, 0};  // of the paper
    double px_per_mm = 1;
    int orientation = 0;
    bool back_side = false;                 // labels lie mirrored across the sheet, behind those of the front
    std::vector<PointMm> part_shifts = {};  // by part: what an adjusted feed adds, which labels have in their format

    RECT place(const SheetFormat& format, double x, double y, double width, double height) const;  // millimetres
};
// The largest view of the sheet that fits into the area, in its middle
SheetView ovl_fit_sheet(const SheetFormat& format, const RECT& area, int orientation = 0);

RECT ovl_get_label_rect(const SheetView& view, const SheetFormat& format, int label);
PartRect ovl_get_part_place(const SheetView& view, const SheetFormat& format, int part);  // on the upright sheet
RECT ovl_get_part_rect(const SheetView& view, const SheetFormat& format, int part);
int ovl_label_at(const SheetView& view, const SheetFormat& format, POINT point);  // -1 = none
int ovl_part_at(const SheetView& view, const SheetFormat& format, POINT point);   // -1 = none
