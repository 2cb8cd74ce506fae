#pragma once
#include <vector>

#include "doc/document.h"
#include "doc/view.h"

// For each element of one label what stands for it on another, or -1: its copy, or what was typed there in its place.
// `earlier`: what the first label has been, as far as that is known.
std::vector<int> geo_find_counterparts(const Scene& units, const Elements& open, const Elements& label,
                                       const std::vector<const Elements*>& earlier = {});
