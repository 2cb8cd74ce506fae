#include "geometry/free_place.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "barcode/barcode_size.h"
#include "barcode/series.h"
#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/seen_place.h"
#include "support/measure.h"

namespace {
enum class Ground { never, when_all_is_taken, always };  // for what lies wholly within it
struct Neighbour {
    RECT box;
    Ground ground;
};
}  // namespace

static Ground ground_of(const ElementRecord& element)
{
    if (element.has_font() || element.is_barcode())
        return Ground::never;
    const bool may_be_logo = element.has_picture() && !element.has_state(state_background);
    return may_be_logo ? Ground::when_all_is_taken : Ground::always;
}

static void add_neighbours(const Scene& units, const Elements& elements, std::vector<Neighbour>& neighbours)
{
    for (const ElementRecord& element : elements)
        neighbours.push_back({geo_get_exact_box(units, element), ground_of(element)});
}

// Of what readers would stumble over there
static std::optional<RECT> obstacle_at(const std::vector<Neighbour>& neighbours, Ground least, const RECT& place)
{
    for (const auto& [box, ground] : neighbours) {
        RECT common;
        if (IntersectRect(&common, &box, &place) && !(ground >= least && EqualRect(&common, &place)))
            return box;
    }
    return std::nullopt;
}

// How far it has to go to the right and down
static std::optional<POINT> way_to_free_place(const std::vector<Neighbour>& neighbours, Ground least, const RECT& room,
                                              const RECT& wanted)
{
    std::vector<LONG> columns = {wanted.left};
    for (const Neighbour& neighbour : neighbours)
        columns.push_back(neighbour.box.right);
    std::ranges::sort(columns.begin() + 1, columns.end());
    for (const LONG column : columns) {
        RECT place = wanted;
        OffsetRect(&place, std::max(column - wanted.left, 0L), 0);
        while (place.right <= room.right && place.bottom <= room.bottom) {
            const auto obstacle = obstacle_at(neighbours, least, place);
            if (!obstacle)
                return POINT{place.left - wanted.left, place.top - wanted.top};
            OffsetRect(&place, 0, obstacle->bottom - place.top);
        }
    }
    return std::nullopt;
}

struct FreePlace {
    POINT way;
    Ground least;
};

// A series lies there on the labels that it reaches as well, which may have more lines. When these leave no place for
// it, that of the open one counts.
static std::optional<FreePlace> find_free_place(const Scene& units, const ElementRecord& element, const RECT& room,
                                                const RECT& wanted)
{
    const Document& document = units.document;
    std::vector<Neighbour> open;
    add_neighbours(units, document.elements(), open);
    std::vector<Neighbour> all = open;
    if (ser_is_spread(element)) {
        Document spread = document;
        spread.elements().push_back(element);
        ser_spread_series(spread, static_cast<int>(spread.elements().size()) - 1);
        for (size_t label = 0; label < spread.labels.size(); ++label)
            if (ser_find_in(spread.labels[label].elements, element))
                add_neighbours(units, document.labels[label].elements, all);
    }
    for (const auto* neighbours : {&all, &open})
        for (const Ground least : {Ground::always, Ground::when_all_is_taken})
            if (const auto way = way_to_free_place(*neighbours, least, room, wanted))
                return FreePlace{*way, least};
    return std::nullopt;
}

bool geo_find_free_place(const Scene& scene, ElementRecord& element)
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
    if (element.has_picture())  // it may fill the label
        place.y = within(place.y, room.top, room.bottom - size.cy);
    const LONG left = place.x - cut(std::ceil(before)), end = place.x + size.cx + cut(std::ceil(behind));
    // The white of the longest codes reaches beyond the label.
    const RECT wanted = {std::max(left, room.left), place.y, std::min(end, room.right), place.y + size.cy};
    const auto free = find_free_place({scene.document, units}, element, room, wanted);
    const auto [right, down] = free ? free->way : POINT();
    geo_set_seen_place(scene, element, {place.x + right, place.y + down});
    return free && (free->least == Ground::always || !element.has_picture());
}
