#include "geometry/groups.h"

#include <algorithm>
#include <map>

#include "doc/linked_elements.h"

bool geo_share_group(const ElementRecord& a, const ElementRecord& b)
{
    return a.has_state(state_grouped) && b.has_state(state_grouped) && a.group_number == b.group_number;
}

void geo_move_element(ElementRecord& element, int right, int down)
{
    element.left += right, element.right += right;
    element.top += down, element.bottom += down;
    const auto moved = [=](LabelPoint point) { return LabelPoint{point.x + right, point.y + down}; };
    if (element.kind == ElementKind::shape)
        element.set_ends(moved(element.first_end()), moved(element.second_end()));
    if (const LabelPoint corner = element.uncut_corner(); element.is_cut_picture())
        element.set_uncut_corner(corner.x + right, corner.y + down);
}

bool geo_has_only_moved(ElementRecord element, const ElementRecord& other)
{
    geo_move_element(element, other.left - element.left, other.top - element.top);
    return ser_is_alike(element, other);
}

void geo_update_group_offsets(Elements& elements)
{
    struct Corner {
        int left = INT16_MAX, top = INT16_MAX, members = 0;
    };
    std::map<int, Corner> groups;
    for (const ElementRecord& element : elements) {
        if (!element.has_state(state_grouped))
            continue;
        Corner& corner = groups[element.group_number];
        corner = {std::min(corner.left, element.left), std::min(corner.top, element.top)};
    }
    for (ElementRecord& element : elements) {
        if (!element.has_state(state_grouped))
            continue;
        Corner& corner = groups[element.group_number];
        element.group_dx = element.left - corner.left, element.group_dy = element.top - corner.top;
        element.group_ref = corner.members++;
    }
}

static int geo_next_group_id(const Elements& elements)
{
    int last = 0;
    for (const ElementRecord& element : elements)
        last = std::max(last, element.group_number);
    return last + 1;
}

void geo_group_elements(Elements& elements, std::span<const int> members)
{
    int group = geo_next_group_id(elements);
    for (const int index : members)
        if (elements[index].has_state(state_grouped))
            group = std::min(group, elements[index].group_number);
    for (const int index : members) {
        elements[index].set_state(state_grouped, true);
        elements[index].group_number = group;
    }
    geo_update_group_offsets(elements);
}

void geo_ungroup_elements(Elements& elements, std::span<const int> members)
{
    for (const int index : members) {
        elements[index].set_state(state_grouped, false);
        elements[index].group_number = 0;
    }
}
