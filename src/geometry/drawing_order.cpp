#include "geometry/drawing_order.h"

#include <algorithm>
#include <numeric>

void geo_reorder(Elements& elements, Selection& selection, const std::vector<int>& order)
{
    std::vector<int> place(order.size());  // where each one goes
    for (int i = 0; i < static_cast<int>(order.size()); ++i)
        place[order[i]] = i;
    Elements reordered;
    reordered.reserve(elements.size());
    for (const int index : order)
        reordered.push_back(std::move(elements[index]));
    for (ElementRecord& element : reordered)
        if (element.pair_index != 0 && element.partner >= 0 && element.partner < static_cast<int>(place.size()))
            element.partner = place[element.partner];
    elements = std::move(reordered);
    for (int& index : selection)
        index = place[index];
}

static std::vector<int> present_order(const Elements& elements)
{
    std::vector<int> order(elements.size());
    std::iota(order.begin(), order.end(), 0);
    return order;
}

static auto selected_first(const Selection& selection, bool first)
{
    return [&selection, first](int index) { return (std::ranges::find(selection, index) != selection.end()) == first; };
}

void geo_send_selection_to_back(Elements& elements, Selection& selection)
{
    std::vector<int> order = present_order(elements);
    const bool has_background = !elements.empty() && elements[0].has_state(state_background);
    std::stable_partition(order.begin() + has_background, order.end(), selected_first(selection, true));
    geo_reorder(elements, selection, order);
}

void geo_bring_selection_to_front(Elements& elements, Selection& selection)
{
    std::vector<int> order = present_order(elements);
    std::stable_partition(order.begin(), order.end(), selected_first(selection, false));
    geo_reorder(elements, selection, order);
}
