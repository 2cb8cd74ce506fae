#pragma once
#include <windows.h>

#include <span>

#include "doc/document.h"

// Some products are not sheets of equal labels but one label of several parts: strips, discs, panels. Each part can be
// edited by itself.
struct PartRect {
    int shape_code;              // as in SheetFormat: 0 rectangle, 6 and 35 round, 59 with guide marks
    double x, y, width, height;  // millimetres on the sheet
};

std::span<const PartRect> ovl_lookup_part_table(const FormatCode& code);  // empty: no multi-part format

// On a sheet of several labels the parts go with them in their order: to the first disc belong the first strips.
int ovl_label_of_part(const SheetFormat& format, int part);
int ovl_part_like(const SheetFormat& format, int part, int label);  // the same part of another label; -1 = it has none
