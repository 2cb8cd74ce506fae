#include "geometry/next_element.h"

#include <algorithm>
#include <tuple>
#include <vector>

#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "support/gdi.h"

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

// Between two stretches; below 0 they overlap by so much.
static LONG gap(LONG start, LONG end, LONG other_start, LONG other_end)
{
    return std::max(other_start - end, start - other_end);
}

static bool are_beside(const RECT& line, const RECT& other)
{
    const LONG overlap = -gap(line.top, line.bottom, other.top, other.bottom);
    return 2 * overlap > std::min(height_of(line), height_of(other));
}

std::optional<int> geo_find_line_beyond(const Scene& scene, int element, int step, LONG x,
                                        const std::function<bool(const ElementRecord&)>& wanted)
{
    const Elements& elements = scene.document.elements();
    const auto box = [&](int index) { return geo_get_exact_box(scene, elements[index]); };
    const RECT from = box(element);
    std::vector<int> lines;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        const RECT line = box(i);
        if (wanted(elements[i]) && !are_beside(from, line) &&
            step * (line.top + line.bottom - from.top - from.bottom) > 0)
            lines.push_back(i);
    }
    const auto lies_aside = [&](int i) { return gap(from.left, from.right, box(i).left, box(i).right) > 0; };
    if (!std::ranges::all_of(lines, lies_aside))
        std::erase_if(lines, lies_aside);
    if (lines.empty())
        return std::nullopt;
    const auto way = [&](int i) { return gap(from.top, from.bottom, box(i).top, box(i).bottom); };
    const RECT next = box(std::ranges::min(lines, {}, way));
    std::erase_if(lines, [&](int i) { return !are_beside(next, box(i)); });
    return std::ranges::min(lines, {}, [&](int i) { return std::max(gap(x, x, box(i).left, box(i).right), 0L); });
}
