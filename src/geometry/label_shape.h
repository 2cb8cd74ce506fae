#pragma once
#include <span>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"
#include "support/gdi.h"

// What a label leaves of its rectangle, as it is seen; pixels of the view.

UniqueRegion geo_get_label_shape(const Scene& scene);            // none: all of it, or a star or an arrow
std::vector<POINT> geo_get_die_cut_outline(const Scene& scene);  // of a star or an arrow, else empty
UniqueRegion geo_get_region_within(const std::vector<POINT>& outline);
RECT geo_get_ring(const View& view, int radius);                           // round the middle of the label
RECT geo_get_hole(const Scene& scene);                                     // of a disc, else empty
int geo_get_circle_at_edge(const Document& document, ElementRecord text);  // its radius, for letters inside a disc

// What remains of an enlarged work surface, of any shape, when the label is cut or taken off its sheet. `units`: a view
// whose pixels are label units. None: all of a rectangle
UniqueRegion geo_get_region_of_label(const Scene& units);

// Where new elements go, label units: the work area, else the label without what lies beyond its edge
RECT geo_get_room_for_new(const Document& document, const View& units);
SIZE geo_get_room_along(const Document& document, int angle);  // the same along and across what lies at that angle

// New elements begin in the upper left corner of that. Where that is cut away they move together towards the middle,
// until the box round them lies on the label and beside its hole.
void geo_leave_cut_corner(const Scene& scene, std::span<ElementRecord> elements);
