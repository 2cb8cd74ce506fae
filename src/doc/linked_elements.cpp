#include "doc/linked_elements.h"

bool ser_is_spread(const ElementRecord& element) { return element.is_series() && element.kind != ElementKind::year; }

bool ser_is_same_series(const ElementRecord& a, const ElementRecord& b)
{
    return ser_is_spread(a) && a.kind == b.kind && a.link_number == b.link_number;
}

template <class Action>
static void for_each_other_label(Document& document, Action action)
{
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
        if (label != document.current_label)
            action(document.labels[label].elements);
}

void canvas_delete_copies_on_labels(Document& document, const ElementRecord& element)
{
    for_each_other_label(document, [&](Elements& elements) {
        for (int i = static_cast<int>(elements.size()) - 1; i >= 0; --i)
            if (ser_is_same_series(elements[i], element))
                doc_remove_element(elements, i);
    });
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
