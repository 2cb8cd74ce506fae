#include "geometry/seen_place.h"

#include <algorithm>
#include <cmath>

#include "barcode/special_fields.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/resizing.h"
#include "picture/shapes.h"
#include "support/gdi.h"
#include "support/measure.h"

// Of the database fields only those for pictures and barcodes have a box.
static bool is_boxed_field(const ElementRecord& element)
{
    return element.kind == ElementKind::db_field && element.size_kept && element.box_width > 0;
}

static double box_steps_per_unit(const Document& document, const ElementRecord& field)
{
    return dbs_barcode_of_field(document.database.field_name(field.db_table)) ? 1 : dots_per_unit;
}

Measured geo_what_is_measured(const ElementRecord& element)
{
    switch (element.kind) {
    case ElementKind::db_field:
        return is_boxed_field(element) ? Measured::width_and_height : Measured::length;
    case ElementKind::shape: {
        const int form = ShapeCode::of(element).form;
        return form == form_line      ? Measured::length
               : is_square_form(form) ? Measured::width
                                      : Measured::width_and_height;
    }
    case ElementKind::running_number:
        if (element.is_barcode())
            return Measured::width_and_height;
        [[fallthrough]];
    case ElementKind::text:
    case ElementKind::register_series:
    case ElementKind::year:
    case ElementKind::month_series:
        return element.arc_amount == 0 ? Measured::length : Measured::none;
    case ElementKind::edit_box:
    case ElementKind::db_edit_box:
        return Measured::length;
    case ElementKind::old_picture:
    case ElementKind::pdf417:
    case ElementKind::symbol:
    case ElementKind::db_picture:
    case ElementKind::picture:
    case ElementKind::cut_picture:
    case ElementKind::polygon:
    case ElementKind::barcode:
    case ElementKind::text_box:
        return Measured::width_and_height;
    case ElementKind::polygon_picture:
    case ElementKind::text_shape:
    case ElementKind::memo:
        break;
    }
    return Measured::none;
}

RECT geo_get_seen_box(const Scene& scene, const ElementRecord& element)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    return geo_get_exact_box({scene.document, units}, element);
}

static double text_length(const Scene& scene, const ElementRecord& text)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const auto corners = geo_get_text_outline({scene.document, units}, text);
    return std::hypot(corners[1].x - corners[0].x, corners[1].y - corners[0].y);
}

static SeenSize exchanged_if(bool turned, SeenSize size) { return turned ? SeenSize{size.height, size.width} : size; }

static bool is_seen_turned(const Scene& scene, const ElementRecord& element)
{
    return geo_add_orientation(scene.view, element.angle) % 180 != 0;
}

SeenSize geo_get_seen_size(const Scene& scene, const ElementRecord& element)
{
    if (is_boxed_field(element)) {
        const double steps = box_steps_per_unit(scene.document, element);
        return exchanged_if(is_seen_turned(scene, element), {element.box_width / steps, element.box_height / steps});
    }
    const RECT box = geo_get_seen_box(scene, element);
    const double width = width_of(box), height = height_of(box);
    switch (geo_what_is_measured(element)) {
    case Measured::none:
        return {};
    case Measured::length:
        if (element.is_edit_box())
            return {double(element.box_width)};
        return {element.kind == ElementKind::shape ? std::hypot(width, height) : text_length(scene, element)};
    case Measured::width:
        return {std::min(width, height)};
    case Measured::width_and_height:
        break;
    }
    return {width, height};
}

// The ends keep their sides: the one that lies to the right or below moves.
static void set_shape_size(const Scene& scene, ElementRecord& shape, SeenSize size)
{
    LabelPoint first = shape.first_end(), second = shape.second_end();
    const LabelPoint corner = {std::min(first.x, second.x), std::min(first.y, second.y)};
    double width = std::abs(first.x - second.x), height = std::abs(first.y - second.y);
    if (geo_what_is_measured(shape) == Measured::length) {
        const double factor = size.width / std::max(std::hypot(width, height), 1.0);
        width *= factor, height *= factor;
    } else if (is_square_form(ShapeCode::of(shape).form)) {
        width = height = size.width;
    } else {
        width = scene.view.is_upright() ? size.width : size.height;
        height = scene.view.is_upright() ? size.height : size.width;
    }
    for (LabelPoint* end : {&first, &second})
        *end = {end->x > corner.x ? corner.x + rounded(width) : corner.x,
                end->y > corner.y ? corner.y + rounded(height) : corner.y};
    shape.set_ends(first, second);
    shape_update_line_bounds(shape);
}

void geo_set_seen_size(const Scene& scene, ElementRecord& element, SeenSize size)
{
    const SeenSize before = geo_get_seen_size(scene, element);
    const Measured measured = geo_what_is_measured(element);
    const bool is_same = std::abs(size.width - before.width) < 0.5 &&
                         (measured != Measured::width_and_height || std::abs(size.height - before.height) < 0.5);
    if (measured == Measured::none || is_same)
        return;
    const LabelPoint place = geo_get_seen_place(scene, element);
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const Scene unit_scene = {scene.document, units};
    if (element.kind == ElementKind::shape) {
        set_shape_size(scene, element, size);
    } else if (is_boxed_field(element)) {
        const SeenSize box = exchanged_if(is_seen_turned(scene, element), size);
        const double steps = box_steps_per_unit(scene.document, element);
        element.box_width = std::min(rounded(box.width * steps), INT16_MAX);
        element.box_height = std::min(rounded(box.height * steps), INT16_MAX);
    } else if (element.is_edit_box()) {
        element.box_width = std::min(rounded(size.width), INT16_MAX);
    } else if (measured == Measured::length) {
        geo_fit_text_to_size(unit_scene, element, {rounded(size.width), units.label_height_px});
    } else if (element.kind == ElementKind::text_box) {  // its frame is somewhat larger than the box
        const int wider = nearest(size.width - before.width), higher = nearest(size.height - before.height);
        const bool is_upright = geo_add_orientation(units, element.angle) % 180 == 0;
        element.box_width += is_upright ? wider : higher;
        element.box_height += is_upright ? higher : wider;
        element.size_kept = 1;
    } else {
        const RECT from = geo_get_element_view_box(unit_scene, element);
        const RECT to = {from.left, from.top, from.left + rounded(size.width), from.top + rounded(size.height)};
        geo_resize_element(unit_scene, element, from, to, {1, 1});
    }
    geo_set_seen_place(scene, element, place);
}

LabelPoint geo_get_seen_place(const Scene& scene, const ElementRecord& element)
{
    const RECT box = geo_get_seen_box(scene, element);
    return {box.left, box.top};
}

void geo_set_seen_place(const Scene& scene, ElementRecord& element, LabelPoint place)
{
    const LabelPoint before = geo_get_seen_place(scene, element);
    const POINT way = geo_label_direction(scene.view, {place.x - before.x, place.y - before.y});
    geo_move_element(element, way.x, way.y);
}
