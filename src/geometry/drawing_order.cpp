#include "geometry/drawing_order.h"

#include <algorithm>
#include <numeric>

#include "doc/linked_elements.h"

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

static void move_to_end(Elements& elements, Selection& selection, DrawnAt end)
{
    std::vector<int> order(elements.size());
    std::iota(order.begin(), order.end(), 0);
    const bool to_back = end == DrawnAt::back;
    const bool stays_below = to_back && !elements.empty() && elements[0].has_state(state_background);
    std::stable_partition(order.begin() + stays_below, order.end(),
                          [&](int index) { return (std::ranges::count(selection, index) > 0) == to_back; });
    geo_reorder(elements, selection, order);
}

void geo_change_order(Document& document, Selection& selection, DrawnAt end)
{
    const Elements& edited = document.elements();
    const bool is_repeated = document.current_part < 0 && std::ranges::any_of(edited, ser_is_spread);
    for (LabelPosition& label : document.labels) {
        if (!is_repeated || &label.elements == &edited || std::ranges::none_of(label.elements, ser_is_spread))
            continue;
        Selection copies;
        for (int i = 0; i < static_cast<int>(label.elements.size()); ++i)
            if (std::ranges::any_of(selection, [&](int index) {
                    return ser_is_same_series(edited[index], label.elements[i]) ||
                           ser_is_alike(edited[index], label.elements[i]);
                }))
                copies.push_back(i);
        move_to_end(label.elements, copies, end);
    }
    move_to_end(document.elements(), selection, end);
}
