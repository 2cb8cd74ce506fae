#include "geometry/element_sets.h"

#include <algorithm>
#include <numeric>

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
