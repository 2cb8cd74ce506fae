#pragma once
#include <windows.h>

#include "barcode/bar_symbol.h"
#include "doc/element_record.h"

// How large barcodes are. Readers need bars of some width, of whole modules, and white beside them.

constexpr int white_modules = 10;  // before the first and behind the last bar

// Gives an element its size where there is so much room along and across its bars, in label units. It leaves white at
// both edges. False when a magnification was asked for that has no room; without one it is made as small as it takes.
bool bc_size_element(ElementRecord& element, SIZE room, double magnification = 0);
void bc_size_by_bar(ElementRecord& element, SIZE room, double bar_units);  // the same for a width of the narrowest bar
double bc_magnification_for_cd(const ElementRecord& circular);
struct WhiteEdges {
    int before = 0, behind = 0;
};
WhiteEdges bc_white_edges(const ElementRecord& element);  // that the label gives beside its box, label units

bool bc_has_narrow_bars(const ElementRecord& element);  // narrower than readers can be trusted with

// On paper each module is as many dots wide: the number that keeps the size best, as far as the label has room. Begin
// and end are those of a side of the box.
void bc_use_whole_dots(LONG& begin, LONG& end, double modules, LONG label);
