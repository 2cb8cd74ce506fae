#pragma once
#include "doc/document.h"

// What an element shows at its widest on any label of the sheet, and where it then stands: the longest month or
// register entry, the longest number with the texts round it, the barcode of most bars. Others are the same on all
// labels. Database fields count as they are shown now, with the name of their column or a record's value: tables hold
// texts of any length, and the print preview names those that stick out.
ElementRecord geo_get_widest_appearance(const Document& document, const ElementRecord& element);

// What it shows on its own label when that is printed, and where. `elements` are all of the label.
ElementRecord geo_get_printed_appearance(const Document& document, const Elements& elements,
                                         const ElementRecord& element);

// The series of a label end there and show the same as before: it is stored or printed without those that follow.
void geo_end_series(const Document& document, Elements& label);
