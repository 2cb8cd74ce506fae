#include "geometry/element_sets.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "doc/linked_elements.h"
#include "geometry/drawing_order.h"
#include "text/arc_text.h"

Elements geo_copy_elements(const Elements& elements, Selection selection)
{
    std::sort(selection.begin(), selection.end());
    Elements copies;
    for (int index : selection) {
        ElementRecord copy = elements[index];
        const auto partner = std::lower_bound(selection.begin(), selection.end(), copy.partner);
        if (copy.pair_index && partner != selection.end() && *partner == copy.partner)
            copy.partner = partner - selection.begin();
        else
            copy.pair_index = copy.partner = 0;
        copies.push_back(std::move(copy));
    }
    return copies;
}

Selection geo_add_copies(Elements& elements, const Elements& copies)
{
    int last_group = 0;
    for (const ElementRecord& element : elements)
        last_group = std::max(last_group, element.group_number);

    const int first = static_cast<int>(elements.size());
    for (ElementRecord copy : copies) {
        if (copy.has_state(state_grouped))
            copy.group_number += last_group;
        if (copy.pair_index)
            copy.partner += first;
        elements.push_back(std::move(copy));
    }
    Selection added(copies.size());
    std::iota(added.begin(), added.end(), first);
    return added;
}

// Arc texts: on the same part of a circle
static bool is_turned_alike(const ElementRecord& a, const ElementRecord& b)
{
    if (!a.is_arc_text() || !b.is_arc_text())
        return a.is_arc_text() == b.is_arc_text() && a.angle == b.angle;
    return a.arc_radius == b.arc_radius && std::abs(std::remainder(text_arc_middle(a) - text_arc_middle(b), 360)) < 5;
}

bool geo_are_of_one_kind(const ElementRecord& a, const ElementRecord& b)
{
    return a.kind == b.kind || (a.has_picture() && b.has_picture());
}

// Two texts over each other could not be read, but arc texts may share a circle, and lines a corner.
bool geo_is_like(const ElementRecord& copy, const ElementRecord& other)
{
    if (copy == other || ser_is_same_series(copy, other))
        return true;
    const bool begins_there = copy.left == other.left && copy.top == other.top && is_turned_alike(copy, other);
    const bool ends_there = copy.kind != ElementKind::shape ||
                            (copy.first_end() == other.first_end() && copy.second_end() == other.second_end());
    return geo_are_of_one_kind(copy, other) && !ser_is_spread(copy) && begins_there && ends_there;
}

static int find_like(const Elements& elements, const ElementRecord& copy, const std::vector<bool>& taken)
{
    int found = -1;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)
        if (!taken[i] && geo_is_like(copy, elements[i]) && (found < 0 || elements[i] == copy))
            found = i;
    return found;
}

void geo_merge_copies(Elements& elements, Elements copies, Likes likes)
{
    const int before = static_cast<int>(elements.size());
    std::vector<bool> taken(before), goes(before);
    std::vector<int> place(copies.size());  // of its like, else of what lies above it; the end is on top
    std::vector<int> staying;
    for (size_t i = 0; i < copies.size(); ++i) {
        place[i] = find_like(elements, copies[i], taken);
        const bool is_there = place[i] >= 0;
        if (const auto series = std::ranges::find_if(elements, ser_is_spread);
            !is_there && ser_is_spread(copies[i]) && series != elements.end())  // another one stands for it
            place[i] = static_cast<int>(series - elements.begin());
        if (is_there)
            taken[place[i]] = true;
        if (ser_is_spread(copies[i]) || (is_there && likes == Likes::kept))
            staying.push_back(static_cast<int>(i));
        else if (is_there)
            goes[place[i]] = true;
    }
    for (int i = static_cast<int>(copies.size()) - 1, above = before; i >= 0; --i)
        above = place[i] = place[i] < 0 ? above : place[i];
    for (const int copy : std::vector(staying.rbegin(), staying.rend())) {
        doc_remove_element(copies, copy);
        place.erase(place.begin() + copy);
    }

    geo_add_copies(elements, copies);
    std::vector<int> order, gone;
    for (int old = 0; old <= before; ++old) {
        for (size_t i = 0; i < copies.size(); ++i)
            if (place[i] == old)
                order.push_back(before + static_cast<int>(i));
        if (old < before)
            (goes[old] ? gone : order).push_back(old);
    }
    order.insert(order.end(), gone.begin(), gone.end());
    Selection none;
    geo_reorder(elements, none, order);
    for (size_t i = 0; i < gone.size(); ++i)
        doc_remove_element(elements, static_cast<int>(elements.size()) - 1);
}
