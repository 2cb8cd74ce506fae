#pragma once
#include <windows.h>

#include <optional>

#include "geometry/selection_box.h"

// Which elements are selected. Points are pixels of the work area as it is turned. Partners of paired database fields
// and members of a group come and go together.

bool geo_belong_together(const Elements& elements, int element, int other);

// A shape without a filling is only where its line is, an arc text only in the ring of its letters. One can write in
// the white above and below large letters.
bool geo_is_element_at(const Scene& scene, const ElementRecord& element, POINT point);

// Whether anything of a picture or text is seen there: who draws them knows. None: wherever its box is
extern bool (*g_shows_element_at)(const Scene& scene, const ElementRecord& element, POINT point);

// What lies on top counts: of several elements there the one drawn last, among those that are meant. Through the holes
// of a picture one reaches what lies below.
bool geo_can_be_selected(const ElementRecord& element);
std::optional<int> geo_find_element_at(const Scene& scene, POINT point,
                                       bool (*is_meant)(const ElementRecord&) = geo_can_be_selected);

bool geo_select_at_point(const Scene& scene, Selection& selection, POINT point);  // false: it was selected already
void geo_toggle_selection_at_point(const Scene& scene, Selection& selection, POINT point);

void geo_unselect_element(const Elements& elements, Selection& selection, int element);
void geo_extend_selection_to_groups(const Elements& elements, Selection& selection);
