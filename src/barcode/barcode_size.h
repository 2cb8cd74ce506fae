#pragma once
#include <windows.h>

#include "barcode/bar_symbol.h"
#include "doc/element_record.h"

// How large barcodes are. Readers need bars of some width, of whole modules, and white beside them.

constexpr int usual_white_modules = 10, least_white_modules = 7;  // before the first and behind the last bar
constexpr double usual_pdf417_white = 3, least_pdf417_white = 1;  // all round it; label units

// Gives an element its size where there is so much room along and across its bars, in label units. It leaves white at
// both edges. False when a magnification was asked for that has no room; without one it is made as small as it takes.
bool bc_size_element(ElementRecord& element, SIZE room, double magnification = 0);
void bc_size_by_bar(ElementRecord& element, SIZE room, double bar_units);  // the same for a width of the narrowest bar
double bc_natural_bar(const ElementRecord& element);                       // which it has where there is room; units
double bc_magnification_for_cd(const ElementRecord& circular);

struct WhiteBeside {  // the box of a barcode, which has some itself
    double before = 0, behind = 0;
};
WhiteBeside bc_white_beside(const BarSymbol& symbol, int wanted_modules);  // in modules; none for circular ones
WhiteBeside bc_white_beside(const ElementRecord& element);                 // in label units, as new ones have it

// Label files count more white to a barcode, behind its bars. Changes the box of the program into that of files or
// back.
void bc_change_to_file_box(ElementRecord& element);
void bc_change_from_file_box(ElementRecord& element);

bool bc_has_narrow_bars(const ElementRecord& element);  // narrower than readers can be trusted with
