#include "geometry/matching_size.h"

#include <algorithm>

#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/quarter_turn.h"
#include "geometry/resizing.h"
#include "picture/shapes.h"
#include "support/gdi.h"

static void move_to_corner(const Scene& scene, ElementRecord& element, LONG left, LONG top)
{
    const RECT box = geo_get_element_view_box(scene, element);
    const POINT way = geo_label_direction(scene.view, {left - box.left, top - box.top});
    geo_move_element(element, way.x, way.y);
}

// Scaling starts from whole units, which adds up when a small element grows large: a second time puts that right.
static void give_size(const Scene& scene, ElementRecord& element, SIZE size)
{
    for (int time = 0; time < 2; ++time) {
        const RECT from = geo_get_element_view_box(scene, element);
        const RECT to = {from.left, from.top, from.left + size.cx, from.top + size.cy};
        geo_resize_element(scene, element, from, to, {1, 1});
    }
}

// The pen, whose middle runs through the ends, stays inside.
static void fill_with_shape(ElementRecord& shape, const RECT& label_area)
{
    const int pen = shape.pen_width(), half = pen / 2;
    shape.set_ends({label_area.left + half, label_area.top + half},
                   {label_area.right - pen + half, label_area.bottom - pen + half});
    geo_make_ends_square(shape);
    shape_update_line_bounds(shape);
}

// Lines of some fonts are higher than others. What is read stays off the margin that grounds run over.
static void fill_with_text(const Scene& scene, ElementRecord& text, RECT area)
{
    constexpr int smallest_dots = 5;
    const RECT room = geo_get_room_for_new(scene.document, scene.view);
    IntersectRect(&area, &area, &room);
    SIZE size = {width_of(area), height_of(area)};
    if (geo_add_orientation(scene.view, text.angle) % 180 != 0)
        std::swap(size.cx, size.cy);
    ElementRecord filling = text;
    geo_fit_text_to_size(scene, filling, size);
    move_to_corner(scene, filling, area.left, area.top);
    while (filling.letter_height() < -smallest_dots && !geo_stays_on_label(scene, text, filling)) {
        filling.set_letter_height(filling.letter_height() + 1);
        move_to_corner(scene, filling, area.left, area.top);
    }
    text = std::move(filling);
}

bool geo_can_be_maximized(const ElementRecord& element)
{
    if (element.kind == ElementKind::shape)
        return ShapeCode::of(element).form != form_line;
    return element.has_picture() ||
           (element.kind == ElementKind::text && element.arc_amount == 0 && element.angle % 90 == 0);
}

bool geo_maximize_element(const Scene& scene, ElementRecord& element)
{
    if (!geo_can_be_maximized(element))
        return false;
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const Scene unit_scene = {scene.document, units};
    const RECT seen = geo_get_room(scene.document, units), on_label = geo_label_rect(units, seen);

    if (element.kind == ElementKind::shape) {
        fill_with_shape(element, on_label);
    } else if (element.kind == ElementKind::text) {
        fill_with_text(unit_scene, element, seen);
    } else {
        give_size(unit_scene, element, {width_of(seen), height_of(seen)});
        move_to_corner(unit_scene, element, seen.left, seen.top);
    }
    return true;
}

// Level and upright lines stay so.
static void give_shape_size(const View& units, ElementRecord& shape, SIZE size)
{
    const LabelPoint a = shape.first_end(), b = shape.second_end();
    const SIZE on_label = units.is_upright() ? size : SIZE{size.cy, size.cx};
    const int left = std::min(a.x, b.x), top = std::min(a.y, b.y);
    const auto scaled = [&](LabelPoint end) {
        return LabelPoint{end.x > left ? left + on_label.cx : left, end.y > top ? top + on_label.cy : top};
    };
    shape.set_ends(scaled(a), scaled(b));
    geo_make_ends_square(shape);
    shape_update_line_bounds(shape);
}

bool geo_match_size(const Scene& scene, ElementRecord& element, const ElementRecord& reference, SameSize what)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const Scene unit_scene = {scene.document, units};
    const RECT own = geo_get_element_view_box(unit_scene, element);
    const RECT model = geo_get_element_view_box(unit_scene, reference);
    const SIZE size = {width_of(what == SameSize::height ? own : model),
                       height_of(what == SameSize::width ? own : model)};

    ElementRecord changed = element;
    if (element.kind == ElementKind::shape)
        give_shape_size(units, changed, size);
    else if (element.is_edit_box())
        give_size(unit_scene, changed, {width_of(model), height_of(own)});  // its font makes its height
    else if (element.has_picture())
        give_size(unit_scene, changed, size);
    else
        return true;
    move_to_corner(unit_scene, changed, own.left, own.top);

    if (!geo_stays_on_label(scene, element, changed))
        return false;
    element = std::move(changed);
    return true;
}

static POINT way_to(SeenSide edge)
{
    switch (edge) {
    case SeenSide::left:
        return {-1, 0};
    case SeenSide::top:
        return {0, -1};
    case SeenSide::right:
        return {1, 0};
    case SeenSide::bottom:
        break;
    }
    return {0, 1};
}

// Where an end of a shape has to lie for its pen to end at the edge
static int end_at(int pen, int way, LONG near_edge, LONG far_edge)
{
    return way > 0 ? far_edge - pen + pen / 2 : near_edge + pen / 2;
}

// The end that lies farther that way goes on to the edge. Level and upright lines stay so.
static bool stretch_shape(const View& units, ElementRecord& shape, const RECT& seen_room, SeenSide edge)
{
    const RECT room = geo_label_rect(units, seen_room);
    const POINT way = geo_label_direction(units, way_to(edge));
    LabelPoint first = shape.first_end(), second = shape.second_end();
    const int ahead = way.x != 0 ? (first.x - second.x) * way.x : (first.y - second.y) * way.y;
    LabelPoint &front = ahead > 0 ? first : second, &back = ahead > 0 ? second : first;
    if (way.x != 0)
        front.x = end_at(shape.pen_width(), way.x, room.left, room.right);
    else
        front.y = end_at(shape.pen_width(), way.y, room.top, room.bottom);
    if (ahead == 0 || (front.x - back.x) * way.x + (front.y - back.y) * way.y < 1)
        return false;
    shape.set_ends(first, second);
    shape_update_line_bounds(shape);
    return true;
}

bool geo_can_stretch(const View& view, const ElementRecord& element, SeenAxis axis)
{
    if (element.kind == ElementKind::shape)
        return !is_square_form(ShapeCode::of(element).form);
    if (element.is_picture() || element.kind == ElementKind::cut_picture)
        return true;
    const bool is_level = geo_add_orientation(view, element.angle) == 0 && element.arc_amount == 0;
    return element.kind == ElementKind::text && is_level && axis == SeenAxis::horizontal;
}

bool geo_stretch_to_edge(const Scene& scene, ElementRecord& element, SeenSide edge)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const Scene unit_scene = {scene.document, units};
    const RECT room = geo_get_room(scene.document, units);
    const POINT way = way_to(edge);
    if (!geo_can_stretch(units, element, way.y == 0 ? SeenAxis::horizontal : SeenAxis::vertical))
        return false;
    if (element.kind == ElementKind::shape)
        return stretch_shape(units, element, room, edge);

    const RECT box = geo_get_element_view_box(unit_scene, element);
    const RECT stretched = {way.x < 0 ? room.left : box.left, way.y < 0 ? room.top : box.top,
                            way.x > 0 ? room.right : box.right, way.y > 0 ? room.bottom : box.bottom};
    if (IsRectEmpty(&box) || IsRectEmpty(&stretched))
        return false;
    if (element.kind != ElementKind::text) {
        geo_resize_element(unit_scene, element, box, stretched, {way.x, way.y});
        return true;
    }
    if (box.top >= room.bottom)
        return false;
    fill_with_text(unit_scene, element, {stretched.left, box.top, stretched.right, room.bottom});
    return true;
}
