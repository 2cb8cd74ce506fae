#pragma once
#include <span>

#include "doc/document.h"

bool geo_share_group(const ElementRecord& a, const ElementRecord& b);

// Moves an element with all that belongs to its place: ends of lines, the uncut picture. Label units
void geo_move_element(ElementRecord& element, int right, int down);
bool geo_has_only_moved(ElementRecord element, const ElementRecord& other);  // or is alike

// Where the members lie beside the leftmost and the topmost one, for all groups. After members changed their places
void geo_update_group_offsets(Elements& elements);

void geo_group_elements(Elements& elements, std::span<const int> members);  // groups among them become one
void geo_ungroup_elements(Elements& elements, std::span<const int> members);
