#pragma once
#include <optional>

#include "geometry/resizing.h"

// What the mouse may make of an element when it drags a side or corner of its box. Pixels as they are seen

// The box after a drag; what is not dragged stays. A corner gives it that ratio of width to height, if any.
RECT geo_drag_box(const RECT& box, BoxSide side, POINT way, SIZE smallest, std::optional<double> ratio);

std::optional<double> geo_kept_ratio(const Scene& scene, const ElementRecord& element);
SIZE geo_smallest_size(const Scene& scene, const ElementRecord& element);
