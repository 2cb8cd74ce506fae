#include "geometry/free_place.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "barcode/barcode_size.h"
#include "geometry/element_box.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/seen_place.h"
#include "support/measure.h"

// Of what readers would stumble over there. A frame or a picture round the whole place is its ground.
static std::optional<RECT> obstacle_at(const Scene& units, const RECT& place)
{
    for (const ElementRecord& element : units.document.elements()) {
        const RECT box = geo_get_exact_box(units, element);
        RECT common;
        if (!IntersectRect(&common, &box, &place))
            continue;
        const bool is_ground = !element.has_font() && !element.is_barcode() && EqualRect(&common, &place);
        if (!is_ground)
            return box;
    }
    return std::nullopt;
}

// How far it has to go to the right and down
static POINT way_to_free_place(const Scene& units, const RECT& room, const RECT& wanted)
{
    std::vector<LONG> columns = {wanted.left};
    for (const ElementRecord& element : units.document.elements())
        columns.push_back(geo_get_exact_box(units, element).right);
    std::ranges::sort(columns.begin() + 1, columns.end());
    for (const LONG column : columns) {
        RECT place = wanted;
        OffsetRect(&place, std::max(column - wanted.left, 0L), 0);
        while (place.right <= room.right && place.bottom <= room.bottom) {
            const auto obstacle = obstacle_at(units, place);
            if (!obstacle)
                return {place.left - wanted.left, place.top - wanted.top};
            OffsetRect(&place, 0, obstacle->bottom - place.top);
        }
    }
    return {};
}

void geo_find_free_place(const Scene& scene, ElementRecord& element)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const RECT room = geo_get_room_for_new(scene.document, units);
    const RECT box = geo_get_seen_box(scene, element);
    const SIZE size = {box.right - box.left, box.bottom - box.top};
    const auto [before, behind] = bc_white_beside(element);
    const auto within = [before, behind](int place, LONG first, LONG last) {
        const int begin = cut(std::ceil(first + before));
        return std::clamp(place, begin, std::max(cut(last - behind), begin));
    };
    LabelPoint place = geo_get_seen_place(scene, element);
    place.x = within(place.x, room.left, room.right - size.cx);
    if (element.kind == ElementKind::pdf417)
        place.y = within(place.y, room.top, room.bottom - size.cy);
    const LONG left = place.x - cut(std::ceil(before)), right = place.x + size.cx + cut(std::ceil(behind));
    // The white of the longest codes reaches beyond the label.
    const RECT wanted = {std::max(left, room.left), place.y, std::min(right, room.right), place.y + size.cy};
    const POINT way = way_to_free_place({scene.document, units}, room, wanted);
    geo_set_seen_place(scene, element, {place.x + way.x, place.y + way.y});
}
