#include "geometry/next_element.h"

#include <optional>
#include <tuple>

#include "geometry/element_box.h"
#include "geometry/orientation.h"

using ReadingPlace = std::tuple<LONG, LONG, int>;  // line, place on it, index

static int next_element(const Scene& scene, int from, bool (*wanted)(const ElementRecord&))
{
    const Elements& elements = scene.document.elements();
    const int count = static_cast<int>(elements.size());
    if (from < 0 || from >= count)
        return from;
    const View view = geo_unit_view(scene.document, scene.view.orientation);
    const auto place_of = [&](int index) -> ReadingPlace {
        const RECT box = geo_get_exact_box({scene.document, view}, elements[index]);
        return {box.top, box.left, index};
    };

    std::optional<ReadingPlace> first, next;
    for (int i = 0; i < count; ++i) {
        if (i == from || !wanted(elements[i]))
            continue;
        const ReadingPlace place = place_of(i);
        if (!first || place < *first)
            first = place;
        if (place > place_of(from) && (!next || place < *next))
            next = place;
    }
    return next ? std::get<int>(*next) : first ? std::get<int>(*first) : from;
}

int geo_next_text_like_element(const Scene& scene, int element)
{
    return next_element(scene, element,
                        [](const ElementRecord& e) { return e.is_plain_text() || e.kind == ElementKind::db_field; });
}

int geo_next_text_in_line(const Scene& scene, int element)
{
    return next_element(scene, element, [](const ElementRecord& e) { return e.kind == ElementKind::text; });
}

int geo_next_element_below(const Scene& scene, int element)
{
    return next_element(scene, element, [](const ElementRecord&) { return true; });
}
