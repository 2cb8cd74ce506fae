#pragma once
#include "doc/view.h"
#include "geometry/aligning.h"

// Sizes that follow from something else on the label. Widths and heights are those of the work area as it is seen.

// As large as the label or its work area. False: this kind of element cannot be.
bool geo_can_be_maximized(const ElementRecord& element);
bool geo_maximize_element(const Scene& scene, ElementRecord& element);

// As large as another element; its left top corner stays. Texts and other kinds that have a size of their own are left
// as they are. False, and nothing has changed: it would not lie on the label.
enum class SameSize { both, height, width };
bool geo_match_size(const Scene& scene, ElementRecord& element, const ElementRecord& reference, SameSize what);

// Stretches an element to an edge of the label or its work area; its other side stays. Texts get the largest font for
// that length. False, and nothing has changed: this kind of element cannot be, or it lies beyond the edge.
bool geo_can_stretch(const View& view, const ElementRecord& element, SeenAxis axis);
bool geo_stretch_to_edge(const Scene& scene, ElementRecord& element, SeenSide edge);
