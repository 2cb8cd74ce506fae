#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"
#include "overlays/sheet_rules.h"

// The designs at their places on a sheet, in overviews, previews and on paper alike.
void draw_label_contents(HDC dc, const Document& document, int label, const SheetView& sheet, View::Target target,
                         bool filled_in_only = false);
void draw_part_contents(HDC dc, const Document& document, int part, const SheetView& sheet, View::Target target,
                        bool filled_in_only = false);

// How and where the elements of a label or part are drawn on a sheet
struct PlacedContents {
    View view = {};
    POINT corner = {};
};
PlacedContents place_label_contents(const Document& document, int label, const SheetView& sheet, View::Target target);
PlacedContents place_part_contents(const Document& document, int part, const SheetView& sheet, View::Target target);
