#pragma once
#include <string_view>

#include "formats/sheet_format.h"

// Where the labels lie on their sheet. Most sheets are a plain grid; some disc labels are placed otherwise.

// Lists of formats stand in one text, two characters each, a blank between them.
bool ovl_is_one_of(const FormatCode& code, std::string_view codes);

struct PointMm {
    double x, y;
};
PointMm ovl_get_label_position(const SheetFormat& format, int label);  // left top corner on the upright sheet

bool ovl_lies_in_rows(const FormatCode& code);  // a plain grid: it can be cut apart, and own formats can say it
// The labels of one lie where those of the other do.
bool ovl_is_same_sheet(const SheetFormat& a, const SheetFormat& b);
