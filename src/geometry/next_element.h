#pragma once
#include <functional>
#include <optional>

#include "doc/document.h"
#include "doc/view.h"

// The next element in reading order of the label as it is seen: along the line, then the lines below, then from the top
// again. The same one when there is no other.
int geo_next_text_like_element(const Scene& scene, int element);  // texts, fields, numbers and series
int geo_next_text_in_line(const Scene& scene, int element);       // plain texts alone
int geo_next_element_below(const Scene& scene, int element);      // of every kind

// The nearest line above (step -1) or below (1) as it is seen: one that lies over or under this line if there is any.
// Several beside each other: the one nearest to `x`, a place on the view
std::optional<int> geo_find_line_beyond(const Scene& scene, int element, int step, LONG x,
                                        const std::function<bool(const ElementRecord&)>& wanted);
