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

// The first part with the point strictly inside, the sheet lying at `origin` and drawn at 1 pixel a millimetre, else -1
int ovl_hit_test_part(const FormatCode& code, POINT origin, POINT point);

// False when the part would hold more than max_part_elements: then it stays as it was.
bool ovl_append_copy_to_part(Document& document, int part, const Elements& copies);
