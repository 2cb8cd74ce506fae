#include "geometry/orientation.h"

#include <utility>

#include "doc/part_table.h"
#include "geometry/element_size.h"
#include "support/gdi.h"
#include "support/measure.h"

void geo_apply_label_size(const Document& document, View& view)
{
    geo_apply_label_size(document.format, document.current_part, view);
}

void geo_apply_label_size(const SheetFormat& format, int shown_part, View& view)
{
    const auto parts = ovl_lookup_part_table(format.code);
    int width = 0, height = 0;  // label units
    if (shown_part >= 0 && shown_part < static_cast<int>(parts.size())) {
        const PartRect& part = parts[shown_part];
        view.shape_code = part.shape_code;
        view.label_width_mm = cut(part.width), view.label_height_mm = cut(part.height);
        width = rounded(mm_to_units(view.label_width_mm)), height = rounded(mm_to_units(view.label_height_mm));
    } else {
        view.shape_code = format.shape_code;
        view.label_width_mm = format.label_width, view.label_height_mm = format.label_height;
        width = cut(mm_to_px_base * format.scaled_label_width());
        height = cut(mm_to_px_base * format.scaled_label_height());
    }
    view.label_width_px = cut(width * (1 / view.zoom));
    view.label_height_px = cut(height * (1 / view.zoom));
}

View geo_unit_view(const Document& document, int orientation)
{
    View view;
    view.orientation = orientation;
    geo_apply_label_size(document, view);
    return view;
}

RECT geo_get_room(const Document& document, const View& units)
{
    const WorkArea& area = document.work_area();
    if (!area.defined)
        return {0, 0, units.shown_width_px(), units.shown_height_px()};
    return geo_orient_rect(units, {area.x, area.y, area.x + area.width, area.y + area.height});
}

int geo_add_orientation(const View& view, int angle)
{
    const int sum = angle + (360 - view.orientation) % 360;
    return sum >= 360 ? sum - 360 : sum;
}

POINT geo_orient_point(const View& view, POINT point)
{
    switch (view.orientation) {
    case 90:
        return {view.label_height_px - point.y, point.x};
    case 180:
        return {view.label_width_px - point.x, view.label_height_px - point.y};
    case 270:
        return {point.y, view.label_width_px - point.x};
    default:
        return point;
    }
}

RECT geo_orient_rect(const View& view, const RECT& box)
{
    const POINT first = geo_orient_point(view, {box.left, box.top});
    const POINT last = geo_orient_point(view, {box.right, box.bottom});
    return {std::min(first.x, last.x), std::min(first.y, last.y), std::max(first.x, last.x), std::max(first.y, last.y)};
}

POINT geo_label_direction(const View& view, POINT way)
{
    switch (view.orientation) {
    case 90:
        return {way.y, -way.x};
    case 180:
        return {-way.x, -way.y};
    case 270:
        return {-way.y, way.x};
    default:
        return way;
    }
}

POINT geo_label_point(const View& view, POINT point)
{
    const POINT origin = geo_orient_point(view, {0, 0});
    return geo_label_direction(view, {point.x - origin.x, point.y - origin.y});
}

RECT geo_label_rect(const View& view, const RECT& box)
{
    const POINT first = geo_label_point(view, {box.left, box.top});
    const POINT last = geo_label_point(view, {box.right, box.bottom});
    return {std::min(first.x, last.x), std::min(first.y, last.y), std::max(first.x, last.x), std::max(first.y, last.y)};
}

// The corner on the unturned label of a box that was given on the turned work area; label units
static LabelPoint label_corner(const View& view, LabelPoint corner, SIZE size)
{
    const int width = view.label_width(), height = view.label_height();
    switch (view.orientation) {
    case 90:
        return {corner.y, height - size.cx - corner.x};
    case 180:
        return {width - size.cx - corner.x, height - size.cy - corner.y};
    case 270:
        return {width - size.cy - corner.y, corner.x};
    default:
        return corner;
    }
}

// Arc texts and text shapes are made of a text that already lies on the label: they begin where it began.
static void place_arc_text(const Scene& scene, ElementRecord& element)
{
    element.angle = static_cast<int16_t>(360 - scene.view.orientation);
    const int radius = cut(geo_get_element_width(scene, element) * scene.view.zoom) / 2;
    if (scene.view.orientation == 180)
        element.left -= 2 * radius;
    else
        element.move_to({element.left - radius, element.top + (scene.view.orientation == 90 ? -radius : radius)});
}

static void place_text_shape(const View& view, ElementRecord& element)
{
    element.angle = static_cast<int16_t>(view.orientation);
    if (view.orientation == 90)
        element.top -= element.box_width;
    else if (view.orientation == 180)
        element.move_to({element.left - element.box_width, element.top - element.box_height});
    else
        element.left -= element.box_height;
}

// Ends of lines are pixels, not edges between them
static void place_shape(const View& view, ElementRecord& element)
{
    element.move_to(label_corner(view, {element.left, element.top}, {1, 1}));
    element.set_ends(label_corner(view, element.first_end(), {1, 1}), label_corner(view, element.second_end(), {1, 1}));
}

static void place_picture(const View& view, ElementRecord& element)
{
    const SIZE size = {cut(element.box_width / dots_per_unit), cut(element.box_height / dots_per_unit)};
    element.move_to(label_corner(view, {element.left, element.top}, size));
    if (!view.is_upright())
        std::swap(element.box_width, element.box_height);
}

static void place_uncut_picture(const View& view, ElementRecord& element)
{
    const SIZE size = {cut(element.orig_width / dots_per_unit), cut(element.orig_height / dots_per_unit)};
    const LabelPoint corner = label_corner(view, element.uncut_corner(), size);
    element.set_uncut_corner(corner.x, corner.y);
    if (!view.is_upright())
        std::swap(element.orig_width, element.orig_height);
}

void geo_place_rotated(const Scene& scene, ElementRecord& element)
{
    const View& view = scene.view;
    if (view.orientation != 90 && view.orientation != 180 && view.orientation != 270)
        return;
    if (element.arc_amount != 0 && element.kind != ElementKind::text_shape)
        return place_arc_text(scene, element);
    if (element.kind == ElementKind::text_shape)
        return place_text_shape(view, element);

    element.angle = static_cast<int16_t>(view.orientation);
    const LabelPoint place = {element.left, element.top};
    const SIZE box = {element.box_width, element.box_height};
    if (element.is_picture())
        return place_picture(view, element);
    switch (element.kind) {
    case ElementKind::shape:
        return place_shape(view, element);
    case ElementKind::cut_picture:
    case ElementKind::polygon_picture:
        place_uncut_picture(view, element);
        [[fallthrough]];
    case ElementKind::barcode:
    case ElementKind::polygon:
        return element.move_to(label_corner(view, place, box));
    case ElementKind::running_number:
        return element.move_to(label_corner(view, place, element.is_plain_text() ? SIZE{0, 0} : box));
    default:
        return element.move_to(label_corner(view, place, {0, 0}));
    }
}

void geo_rotate_work_area_row(const View& view, WorkArea& area)
{
    const LabelPoint corner = label_corner(view, {area.x, area.y}, {area.width, area.height});
    area.x = static_cast<int16_t>(corner.x), area.y = static_cast<int16_t>(corner.y);
    if (!view.is_upright())
        std::swap(area.width, area.height);
}

void draw_work_area_border(HDC desk, const View& view, POINT canvas)
{
    const UniquePen red(CreatePen(PS_SOLID, 1, RGB(255, 0, 0)));
    const Selected selected(desk, red.get());
    const int width = view.shown_width_px(), height = view.shown_height_px();
    POINT from = {canvas.x, canvas.y - 1}, to = {canvas.x + width, canvas.y - 1};
    if (view.orientation == 90)
        from = {canvas.x + width, canvas.y}, to = {canvas.x + width, canvas.y + height};
    else if (view.orientation == 180)
        from = {canvas.x, canvas.y + height}, to = {canvas.x + width, canvas.y + height};
    else if (view.orientation == 270)
        from = {canvas.x - 1, canvas.y}, to = {canvas.x - 1, canvas.y + height};
    MoveToEx(desk, from.x, from.y, nullptr);
    LineTo(desk, to.x, to.y);
}
