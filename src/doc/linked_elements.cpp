#include "doc/linked_elements.h"

void canvas_propagate_position(Document& document, const ElementRecord& element)
{
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label) {
        if (label == document.current_label)
            continue;
        for (ElementRecord& copy : document.labels[label].elements) {
            if (copy.kind != element.kind || copy.link_number != element.link_number)
                continue;
            copy.left = element.left, copy.top = element.top;
            copy.right = element.right, copy.bottom = element.bottom;
        }
    }
}
