#include "doc/linked_elements.h"

#include <algorithm>
#include <random>

bool ser_is_spread(const ElementRecord& element) { return element.is_series() && element.kind != ElementKind::year; }

bool ser_has_series(const LabelPosition& label) { return std::ranges::any_of(label.elements, ser_is_spread); }

bool ser_is_same_series(const ElementRecord& a, const ElementRecord& b)
{
    return ser_is_spread(a) && a.kind == b.kind && a.link_number == b.link_number;
}

const ElementRecord* ser_find_in(const Elements& elements, const ElementRecord& series)
{
    const auto found =
        std::ranges::find_if(elements, [&](const ElementRecord& other) { return ser_is_same_series(series, other); });
    return found == elements.end() ? nullptr : &*found;
}

bool ser_share_series(const Elements& label, const Elements& other)
{
    return std::ranges::any_of(label, std::bind_front(ser_find_in, std::cref(other)));
}

int ser_count_labels(const Document& document, const ElementRecord& series)
{
    return std::ranges::count_if(
        document.labels, [&](const LabelPosition& label) { return ser_find_in(label.elements, series) != nullptr; });
}

void ser_take_group_of(ElementRecord& element, const ElementRecord& other)
{
    element.set_state(state_grouped, other.has_state(state_grouped));
    element.group_number = other.group_number;
}

bool ser_is_alike(const ElementRecord& a, const ElementRecord& b)
{
    if (a.text != b.text || a.source != b.source)
        return false;  // most differ there, and copying takes long
    ElementRecord same_group = a;
    ser_take_group_of(same_group, b);
    same_group.group_dx = b.group_dx, same_group.group_dy = b.group_dy;
    same_group.group_ref = b.group_ref;
    if (a.is_text())  // its end follows from its letters
        same_group.right = b.right, same_group.bottom = b.bottom;
    return same_group == b;
}

static int new_number()
{
    static uint32_t last = std::random_device()();  // labels of other files and computers may come here, too
    return static_cast<int>(++last);
}

void doc_set_origins(Elements& label)
{
    for (int i = 0; i < static_cast<int>(label.size()); ++i)
        if (doc_find_origin(label[i].origin, label) != i)
            label[i].origin = new_number();
}

int doc_find_origin(int origin, const Elements& label)
{
    const auto found = std::ranges::find(label, origin, &ElementRecord::origin);
    return origin == 0 || found == label.end() ? -1 : static_cast<int>(found - label.begin());
}

void doc_set_editions(Document& document, Elements& copies)
{
    for (ElementRecord& copy : copies) {
        std::vector<int*> editions;
        for (LabelPosition& label : document.labels)
            if (const int like = doc_find_origin(copy.origin, label.elements);
                like >= 0 && ser_is_alike(copy, label.elements[like]))
                editions.push_back(&label.elements[like].edition);
        if (editions.size() == 1)
            *editions[0] = new_number();
        if (!editions.empty())
            copy.edition = *editions[0];
    }
}

void canvas_delete_copies_on_labels(Document& document, const ElementRecord& element)
{
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
        if (label != document.current_label)
            doc_remove_elements(document.labels[label].elements,
                                [&](const ElementRecord& other) { return ser_is_same_series(element, other); });
}

void doc_remove_element(Elements& elements, int index)
{
    elements.erase(elements.begin() + index);
    for (ElementRecord& element : elements) {
        if (element.pair_index == 0)
            continue;
        if (element.partner == index)
            element.pair_index = element.partner = 0;
        else if (element.partner > index)
            --element.partner;
    }
}

void doc_remove_elements(Elements& elements, const std::function<bool(const ElementRecord&)>& goes)
{
    for (int i = static_cast<int>(elements.size()) - 1; i >= 0; --i)
        if (goes(elements[i]))
            doc_remove_element(elements, i);
}
