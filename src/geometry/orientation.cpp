#include "geometry/orientation.h"

#include <utility>

#include "doc/turned_place.h"
#include "formats/product.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/quarter_turn.h"
#include "picture/gradient.h"
#include "picture/shapes.h"
#include "support/gdi.h"
#include "support/measure.h"

void geo_apply_label_size(const Document& document, View& view)
{
    geo_apply_label_size(document.format, document.current_part, view);
}

void geo_apply_label_size(const SheetFormat& format, int shown_part, View& view)
{
    const auto parts = fmt_product(format.code).parts;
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
    const auto area = document.work_area();
    if (!area)
        return {0, 0, units.shown_width_px(), units.shown_height_px()};
    return geo_orient_rect(units, {area->x, area->y, area->x + area->width, area->y + area->height});
}

int geo_add_orientation(const View& view, int angle)
{
    const int sum = angle + (360 - view.orientation) % 360;
    return sum >= 360 ? sum - 360 : sum;
}

POINT geo_orient_point(const View& view, POINT point)
{
    return turned_place(point, view.label_width_px, view.label_height_px, view.orientation);
}

RECT geo_orient_rect(const View& view, const RECT& box)
{
    return box_between(geo_orient_point(view, {box.left, box.top}), geo_orient_point(view, {box.right, box.bottom}));
}

POINT geo_label_direction(const View& view, POINT way) { return turned_place(way, 0, 0, 360 - view.orientation); }

POINT geo_label_point(const View& view, POINT point)
{
    return turned_place(point, view.shown_width_px(), view.shown_height_px(), 360 - view.orientation);
}

RECT geo_label_rect(const View& view, const RECT& box)
{
    return box_between(geo_label_point(view, {box.left, box.top}), geo_label_point(view, {box.right, box.bottom}));
}

// ---- What lies on the label

View geo_seen_from_work_area(const View& view)
{
    View back = view;
    back.orientation = (360 - view.orientation) % 360;
    back.label_width_px = view.shown_width_px(), back.label_height_px = view.shown_height_px();
    return back;
}

static int16_t angle_after(const View& units, int angle)
{
    return static_cast<int16_t>((angle + 720 - units.orientation) % 360);
}

static LabelPoint corner_after(const View& units, LabelPoint corner, SIZE size)
{
    const RECT box = geo_orient_rect(units, {corner.x, corner.y, corner.x + size.cx, corner.y + size.cy});
    return {box.left, box.top};
}

static void turn_arc_text(const Scene& units, ElementRecord& text)
{
    const int radius = geo_get_element_size(units, text).cx / 2;
    const POINT centre = geo_get_arc_centre(units, text);
    text.move_to({centre.x - radius, centre.y});
    const int clockwise = units.view.orientation;
    const int by = text.has_style(style_mirrored) ? 360 - clockwise : clockwise;
    text.angle = (text.angle + 360 + by) % 360;
    if (text.kind == ElementKind::text && text.half_circle() != 0)  // the half of its circle that it takes turns along
        text.set_half_circle(1 + (text.half_circle() - 1 + by / 90) % 4);
}

// Its ends and the direction of its gradient tell all; an angle that it has from older files goes into them.
static void turn_shape(View units, ElementRecord& shape)
{
    shape_turn_gradient(shape, angle_after(units, shape.angle));
    shape.angle = 0;
    --units.label_width_px, --units.label_height_px;  // ends are pixels, not edges between them
    geo_make_ends_square(shape);
    shape.set_ends(corner_after(units, shape.first_end(), {}), corner_after(units, shape.second_end(), {}));
    constexpr int horizontal = 1, vertical = 2;  // lines that were drawn straight
    if (!units.is_upright() && shape.shape_code() == form_line && shape.kept_direction() != 0)
        shape.set_kept_direction(shape.kept_direction() == horizontal ? vertical : horizontal);
    shape_update_line_bounds(shape);
}

static void turn_uncut_picture(const View& units, ElementRecord& element)
{
    const SIZE size = {cut(element.orig_width / dots_per_unit), cut(element.orig_height / dots_per_unit)};
    const LabelPoint corner = corner_after(units, element.uncut_corner(), size);
    element.set_uncut_corner(corner.x, corner.y);
    if (!units.is_upright())
        std::swap(element.orig_width, element.orig_height);
}

void geo_turn_with_label(const Scene& units, ElementRecord& element)
{
    const View& view = units.view;
    const bool lies_across = !view.is_upright();
    if (element.kind == ElementKind::shape)
        return turn_shape(view, element);
    if (element.is_arc_text())
        return turn_arc_text(units, element);

    const bool begins_there = geo_turns_about_start(element) || element.kind == ElementKind::db_picture;
    element.move_to(
        corner_after(view, {element.left, element.top}, begins_there ? SIZE{} : geo_get_label_size(element)));
    if (element.is_picture() && lies_across)
        std::swap(element.box_width, element.box_height);
    const bool is_cut = element.is_cut_picture();
    if (is_cut)
        turn_uncut_picture(view, element);
    const bool mirrors_points = element.has_style(style_mirrored) && (is_cut || element.kind == ElementKind::polygon);
    if (mirrors_points && element.points && lies_across)  // after they are turned
        element.points.set(shape_turn_points(*element.points, 180));
    element.angle = angle_after(view, element.angle);
}

void geo_turn_with_label(const Scene& units, WorkArea& area)
{
    const LabelPoint corner = corner_after(units.view, {area.x, area.y}, {area.width, area.height});
    area.x = static_cast<int16_t>(corner.x), area.y = static_cast<int16_t>(corner.y);
    if (!units.view.is_upright())
        std::swap(area.width, area.height);
}

void geo_turn_with_label(const Scene& units, LabelBackground& background)
{
    if (background.kind == LabelBackground::picture)
        background.angle = angle_after(units.view, background.angle);
    if (background.kind != LabelBackground::gradient)
        return;
    const Gradient before = {background.color, background.second_color, background.gradient_dir};
    const Gradient gradient = before.turned(angle_after(units.view, 0));
    background.color = gradient.first, background.second_color = gradient.second;
    background.gradient_dir = static_cast<int16_t>(gradient.direction);
}
