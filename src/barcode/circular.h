#pragma once
#include <optional>
#include <string>

#include "barcode/bar_symbol.h"
#include "doc/element_record.h"

// Code 2/5 whose bars are rings round a common centre, for round labels.

struct ArcGeometry {
    int inner_radius = 0;                // label units
    int start_angle = 0, end_angle = 0;  // degrees, counter-clockwise from the right; equal = whole rings
    bool from_outside = false;           // the code begins at the outermost ring
};
// Elements keep it in fields that mean something else for texts.
ArcGeometry bc_arc_geometry(const ElementRecord& element);
void bc_set_arc_geometry(ElementRecord& element, const ArcGeometry& geometry);

// An even number of digits, the check digit among them. Nothing for others or a radius out of range.
std::optional<BarSymbol> bc_draw_code25_arc(const std::string& digits, const ArcGeometry& geometry);

// For CDs: four or six digits, half of them on each side of the circle and all of them below as Code 39. Nothing for
// another number of digits.
std::optional<BarSymbol> bc_draw_arc_mixed(const std::string& digits);
