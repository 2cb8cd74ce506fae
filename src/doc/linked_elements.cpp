#include "doc/linked_elements.h"

template <class Change>
static void change_copies(Document& document, const ElementRecord& element, Change change)
{
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
        if (label != document.current_label)
            for (ElementRecord& copy : document.labels[label].elements)
                if (copy.kind == element.kind && copy.link_number == element.link_number)
                    change(copy);
}

void canvas_propagate_position(Document& document, const ElementRecord& element)
{
    change_copies(document, element, [&](ElementRecord& copy) {
        copy.left = element.left, copy.top = element.top;
        copy.right = element.right, copy.bottom = element.bottom;
    });
}

void canvas_propagate_colors(Document& document, const ElementRecord& element)
{
    change_copies(document, element, [&](ElementRecord& copy) {
        copy.color = element.color, copy.color2 = element.color2, copy.gradient_color = element.gradient_color;
    });
}
