#pragma once
#include "doc/element_record.h"
#include "doc/view.h"

// Moves a new element below or beside what is there already; without a free place it stays (false). Frames may lie
// round it, pictures only where they leave no other place: a picture that lies on another has none (false, too). Bars
// get white at the edges of the label.
bool geo_find_free_place(const Scene& scene, ElementRecord& element);
