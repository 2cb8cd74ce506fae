#include "geometry/selection_box.h"

#include <algorithm>

#include "geometry/element_box.h"

static void add_partners(const Elements& elements, Selection& selection)
{
    for (size_t i = 0; i < selection.size(); ++i) {  // grows meanwhile
        const ElementRecord& element = elements[selection[i]];
        const bool is_paired = element.kind == ElementKind::db_field && element.pair_index != 0;
        if (is_paired && element.partner >= 0 && element.partner < static_cast<int>(elements.size()) &&
            std::ranges::find(selection, element.partner) == selection.end())
            selection.push_back(element.partner);
    }
}

RECT geo_update_selection_box(const Scene& scene, Selection& selection)
{
    const Elements& elements = scene.document.elements();
    add_partners(elements, selection);
    RECT united = {0, 0, 0, 0};
    for (const int index : selection) {
        const RECT box = geo_get_element_box(scene, elements[index]);
        const bool is_first = index == selection.front();
        if (is_first || box.left < united.left)
            united.left = box.left - 1;
        if (is_first || box.top < united.top)
            united.top = box.top - 1;
        if (is_first || box.right > united.right)
            united.right = box.right + 1;
        if (is_first || box.bottom > united.bottom)
            united.bottom = box.bottom + 1;
    }
    return united;
}
