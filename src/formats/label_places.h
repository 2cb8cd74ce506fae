#pragma once
#include "formats/product.h"

// Where the labels lie on their sheet. Most sheets are a plain grid; some disc labels are placed otherwise.

PointMm ovl_get_label_position(const SheetFormat& format, int label);  // left top corner on the upright sheet

bool ovl_lies_in_rows(const FormatCode& code);  // a plain grid: it can be cut apart, and own formats can say it
// The labels of one lie where those of the other do.
bool ovl_is_same_sheet(const SheetFormat& a, const SheetFormat& b);

// On a sheet of several labels most parts go with one of them, such as the strips of a disc. Others are on the sheet
// only once and go with none.
int ovl_label_of_part(const SheetFormat& format, int part);         // -1 = with none
int ovl_part_like(const SheetFormat& format, int part, int label);  // the same of another label; -1 = goes with none
