#pragma once
#include <windows.h>

#include "geometry/selection_box.h"

// Which elements are selected. Points are pixels of the work area as it is turned. Partners of paired database fields
// and members of a group come and go together.

bool geo_belong_together(const Elements& elements, int element, int other);

// A shape without a filling is only where its line is, an arc text only in the ring of its letters.
bool geo_is_element_at(const Scene& scene, const ElementRecord& element, POINT point);

// All elements under the point that can be moved. False: there is none that was not selected already.
bool geo_select_at_point(const Scene& scene, Selection& selection, POINT point);
// The first selected element there leaves the selection; without one those under the point join it.
void geo_toggle_selection_at_point(const Scene& scene, Selection& selection, POINT point);

void geo_unselect_element(const Elements& elements, Selection& selection, int element);
void geo_extend_selection_to_groups(const Elements& elements, Selection& selection);
