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

// On a sheet of several labels most parts go with one of them, such as the strips of a disc. Others are on the sheet
// only once and go with none.
int ovl_label_of_part(const SheetFormat& format, int part);         // -1 = with none
int ovl_part_like(const SheetFormat& format, int part, int label);  // the same of another label; -1 = goes with none
