#include "render/groups.h"

void geo_move_element(ElementRecord& element, int right, int down)
{
    element.left += right, element.right += right;
    element.top += down, element.bottom += down;
    if (element.kind == ElementKind::shape)
        element.x2 += right, element.y2 += down;
    if (element.kind == ElementKind::shape || element.kind == ElementKind::cut_picture ||
        element.kind == ElementKind::polygon_picture)
        element.font_width += right, element.font_height += down;
}

void geo_move_group_members(Elements& elements, const ElementRecord& element)
{
    const int left = element.left, top = element.top, group = element.group_number;
    for (ElementRecord& member : elements) {
        if (!member.has_state(state_grouped) || member.group_number != group)
            continue;
        const int right = member.group_dx ? left + member.group_dx - member.left : 0;
        const int down = member.group_dy ? top + member.group_dy - member.top : 0;
        geo_move_element(member, right, down);
    }
}
