#include "geometry/overhang.h"

#include <algorithm>

#include "barcode/series.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/field_place.h"
#include "geometry/groups.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/seen_place.h"
#include "geometry/widest_appearance.h"
#include "support/gdi.h"

// Names of columns can be longer than what stands there, as that of a number of four digits, and may be cut off at the
// label's edge: only a few letters count, in the place that a value will have. Paired ones stand where both have room.
static bool shows_name(const Document& document, const ElementRecord& field)
{
    return field.kind == ElementKind::db_field && !field.shows_value() && field.arc_amount == 0 &&
           field.pair_index == 0 && !geo_is_special_field(document, field);
}

static ElementRecord with_short_name(const Document& document, const ElementRecord& field)
{
    constexpr size_t counted_letters = 4;
    ElementRecord shown = field;
    shown.show_value(field.text.substr(0, counted_letters));
    shown.move_to(geo_get_field_place(document, document.elements(), shown));
    geo_recentre_element(document, shown);
    return shown;
}

// What lies beyond the label's edge is cut off. Pictures and areas shall reach that far, letters and bars shall not.
static RECT room_of(const Document& document, const View& units, const ElementRecord& element)
{
    const bool is_read = element.has_font() || element.is_barcode();
    return is_read ? geo_get_room_for_new(document, units) : geo_get_room(document, units);
}

static Overhang overhang_as_shown(const Scene& scene, const ElementRecord& element)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const RECT room = room_of(scene.document, units, element),
               box = geo_get_exact_box({scene.document, units}, element);
    return {room.left - box.left, room.top - box.top, box.right - room.right, box.bottom - room.bottom};
}

Overhang geo_get_overhang(const Scene& scene, const ElementRecord& element)
{
    if (element.has_state(state_may_leave_label) || element.is_circle_part())
        return unlimited_room;
    const ElementRecord widest = geo_get_widest_appearance(scene.document, element);
    return overhang_as_shown(scene,
                             shows_name(scene.document, widest) ? with_short_name(scene.document, widest) : widest);
}

static Overhang farther(const Overhang& a, const Overhang& b)
{
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}

Overhang geo_get_overhang(const Scene& scene, std::span<const int> elements)
{
    Overhang all = unlimited_room;
    for (const int index : elements)
        all = farther(all, geo_get_overhang(scene, scene.document.elements()[index]));
    return all;
}

static bool is_within(const Overhang& overhang, const Overhang& most)
{
    return overhang.left <= most.left && overhang.top <= most.top && overhang.right <= most.right &&
           overhang.bottom <= most.bottom;
}

bool geo_lies_on_label(const Scene& scene, const ElementRecord& element)
{
    return is_within(geo_get_overhang(scene, element), {});
}

static bool stays_in_middle(const Scene& scene, const ElementRecord& before, const ElementRecord& changed)
{
    return changed.kind == ElementKind::running_number && ser_stays_in_middle(scene.document, before) &&
           ser_stays_in_middle(scene.document, changed);
}

// Longer numbers grow to both sides there, elsewhere to one.
static Overhang overhang_of(const Scene& scene, const ElementRecord& element, bool in_middle)
{
    Overhang out = geo_get_overhang(scene, element);
    if (in_middle && geo_add_orientation(scene.view, element.angle) % 180 == 0)
        out.left = out.right = (out.left + out.right) / 2;
    else if (in_middle)
        out.top = out.bottom = (out.top + out.bottom) / 2;
    return out;
}

bool geo_stays_on_label(const Scene& scene, const ElementRecord& before, const ElementRecord& changed)
{
    constexpr Overhang rounding = {1, 1, 1, 1};  // places are whole units
    const bool in_middle = stays_in_middle(scene, before, changed);
    return is_within(overhang_of(scene, changed, in_middle), farther(overhang_of(scene, before, in_middle), rounding));
}

bool geo_line_lies_on_label(const Scene& scene, const ElementRecord& shape)
{
    const int room = shape.pen_width() == 1 ? 0 : shape.pen_width() / 2 + 2;
    return room == 0 || is_within(geo_get_overhang(scene, shape), {-room, -room, -room, -room});
}

static bool bring_within(const Scene& scene, std::span<ElementRecord> elements, const Overhang& most,
                         bool in_middle = false)
{
    Overhang out = unlimited_room;
    for (const ElementRecord& element : elements)
        out = farther(out, overhang_of(scene, element, in_middle));
    const POINT way =
        geo_label_direction(scene.view, {std::max(-std::max(out.right - most.right, 0), out.left - most.left),
                                         std::max(-std::max(out.bottom - most.bottom, 0), out.top - most.top)});
    for (ElementRecord& element : elements)
        geo_move_element(element, way.x, way.y);
    return std::ranges::all_of(elements, [&](const ElementRecord& element) {
        return is_within(overhang_of(scene, element, in_middle), most);
    });
}

bool geo_bring_onto_label(const Scene& scene, std::span<ElementRecord> elements)
{
    return bring_within(scene, elements, {});
}

bool geo_bring_onto_label(const Scene& scene, ElementRecord& element)
{
    return geo_bring_onto_label(scene, {&element, 1});
}

bool geo_bring_onto_label(const Scene& scene, const ElementRecord& before, ElementRecord& changed)
{
    const bool in_middle = stays_in_middle(scene, before, changed);
    return bring_within(scene, {&changed, 1}, farther(overhang_of(scene, before, in_middle), {}), in_middle);
}

POINT geo_limit_way(const Overhang& out, POINT way)
{
    return {std::clamp<LONG>(way.x, std::min(out.left, 0), std::max(-out.right, 0)),
            std::clamp<LONG>(way.y, std::min(out.top, 0), std::max(-out.bottom, 0))};
}

POINT geo_longest_way(POINT way, const std::function<bool(POINT)>& fits)
{
    POINT found = {};
    for (LONG POINT::*const axis : {&POINT::x, &POINT::y}) {
        found.*axis = way.*axis;
        if (fits(found))
            continue;
        LONG good = 0, bad = way.*axis;
        while (std::abs(bad - good) > 1) {
            found.*axis = (good + bad) / 2;
            (fits(found) ? good : bad) = found.*axis;
        }
        found.*axis = good;
    }
    return found;
}

// Long names of columns, too, as far as they have room
static void show_whole(const Scene& scene, ElementRecord& element)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const RECT room = room_of(scene.document, units, element),
               box = geo_get_exact_box({scene.document, units}, element);
    const LabelPoint place = geo_get_seen_place(scene, element);
    if (width_of(box) <= width_of(room) && box.right > room.right)
        geo_set_seen_place(scene, element, {place.x - static_cast<int>(box.right - room.right), place.y});
}

bool geo_add_to_column(const Scene& scene, ElementColumn& column, ElementRecord& element)
{
    geo_place_rotated(scene, element);
    geo_set_seen_place(scene, element, column.next);
    if (!geo_bring_onto_label(scene, element))
        return false;
    show_whole(scene, element);
    const LabelPoint place = geo_get_seen_place(scene, element);
    if (!column.is_empty && place.y < column.next.y)
        return false;
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    column = {{place.x, geo_get_exact_box({scene.document, units}, element).bottom}, false};
    return true;
}
