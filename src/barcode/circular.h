#pragma once
#include "doc/element_record.h"

// Codes whose bars are rings round a common centre, for round labels

struct ArcGeometry {
    int inner_radius = 0;                // label units
    int start_angle = 0, end_angle = 0;  // degrees, counter-clockwise from the right; equal = whole rings
    bool from_outside = false;           // the code begins at the outermost ring
};
constexpr int largest_arc_radius = 2000;  // half a metre

// Elements keep it in fields that mean something else for texts.
ArcGeometry bc_arc_geometry(const ElementRecord& element);
void bc_set_arc_geometry(ElementRecord& element, const ArcGeometry& geometry);
