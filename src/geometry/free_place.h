#pragma once
#include "doc/element_record.h"
#include "doc/view.h"

// Moves a new element below or beside what is there already; without a free place it stays. Bars get white at the edges
// of the label.
void geo_find_free_place(const Scene& scene, ElementRecord& element);
