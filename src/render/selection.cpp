#include "render/selection.h"

#include <algorithm>

#include "render/element_box.h"
#include "support/gdi.h"

static bool contains(const Selection& selection, int element)
{
    return std::ranges::find(selection, element) != selection.end();
}

static bool is_partner(const Elements& elements, int element, int other)
{
    return elements[element].kind == ElementKind::db_field && elements[element].pair_index != 0 &&
           elements[element].partner == other;
}

static bool belong_together(const Elements& elements, int element, int other)
{
    const ElementRecord &one = elements[element], &two = elements[other];
    const bool same_group =
        one.has_state(state_grouped) && two.has_state(state_grouped) && one.group_number == two.group_number;
    return element == other || same_group || is_partner(elements, element, other);
}

static void add_with_followers(const Elements& elements, Selection& selection, int element)
{
    selection.push_back(element);
    for (int other = 0; other < static_cast<int>(elements.size()); ++other)
        if (belong_together(elements, element, other) && !contains(selection, other))
            selection.push_back(other);
}

bool geo_is_element_at(const Scene& scene, const ElementRecord& element, POINT point)
{
    constexpr int thin_px = 3, reach_px = 2;
    RECT box = geo_get_element_screen_box(scene, element);
    InflateRect(&box, width_of(box) <= thin_px ? reach_px : 0, height_of(box) <= thin_px ? reach_px : 0);
    return point.x > box.left && point.x < box.right && point.y > box.top && point.y < box.bottom;
}

bool geo_select_at_point(const Scene& scene, Selection& selection, POINT point)
{
    const Elements& elements = scene.document.elements();
    bool added = false;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        const ElementRecord& element = elements[i];
        if (element.has_state(state_locked | state_background) || !geo_is_element_at(scene, element, point))
            continue;
        if (contains(selection, i))
            break;
        add_with_followers(elements, selection, i);
        added = true;
        if (element.has_state(state_grouped))
            break;
    }
    return added;
}

void geo_toggle_selection_at_point(const Scene& scene, Selection& selection, POINT point)
{
    const Elements& elements = scene.document.elements();
    const auto hit = std::ranges::find_if(
        selection, [&](int element) { return geo_is_element_at(scene, elements[element], point); });
    if (hit != selection.end())
        geo_unselect_element(elements, selection, *hit);
    else
        geo_select_at_point(scene, selection, point);
}

void geo_unselect_element(const Elements& elements, Selection& selection, int element)
{
    std::erase_if(selection, [&](int other) { return belong_together(elements, element, other); });
}

void geo_extend_selection_to_groups(const Elements& elements, Selection& selection)
{
    const Selection before = selection;
    for (const int element : before)
        for (int other = 0; other < static_cast<int>(elements.size()); ++other)
            if (belong_together(elements, element, other) && !contains(selection, other))
                selection.push_back(other);
}
