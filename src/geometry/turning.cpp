#include "geometry/turning.h"

#include <algorithm>

#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "picture/shapes.h"
#include "support/gdi.h"
#include "support/measure.h"

// Scanners, and texts that are aligned by the label's edges, want right angles.
static bool is_turned_freely(const Document& document, const ElementRecord& element)
{
    if (element.kind == ElementKind::db_field)
        return !geo_is_special_field(document, element);
    if (ser_is_spread(element) && element.alignment() != 0)
        return false;
    return element.has_trait(trait_turns_freely) && !element.is_barcode();
}

int geo_possible_angle(const Document& document, const ElementRecord& element, int angle)
{
    if (element.kind == ElementKind::shape)
        return 0;
    return is_turned_freely(document, element) ? angle % 360 : angle % 360 / 90 * 90;
}

struct Middle {
    double x, y;
};

// A box after it was turned counter-clockwise about a point, by quarter turns
static RECT turned(const RECT& box, Middle about, int angle)
{
    const double left = box.left - about.x, top = box.top - about.y, right = box.right - about.x,
                 bottom = box.bottom - about.y;
    const auto placed = [&](double x1, double y1, double x2, double y2) {
        return RECT{nearest(about.x + x1), nearest(about.y + y1), nearest(about.x + x2), nearest(about.y + y2)};
    };
    switch ((angle + 360) % 360) {
    case 90:
        return placed(top, -right, bottom, -left);
    case 180:
        return placed(-right, -bottom, -left, -top);
    case 270:
        return placed(-bottom, left, -top, right);
    default:
        return box;
    }
}

static Middle pivot_of(const RECT& box, Pivot pivot)
{
    if (pivot == Pivot::start)
        return {double(box.left), double(box.top)};
    if (pivot == Pivot::far_corner)
        return {double(box.right), double(box.bottom)};
    return {(box.left + box.right) / 2.0, (box.top + box.bottom) / 2.0};
}

static void move_corner_to(ElementRecord& element, POINT corner, const RECT& box)
{
    geo_move_element(element, corner.x - box.left, corner.y - box.top);
}

// Barcodes, polygons and cut pictures
static void turn_box(const Scene& scene, ElementRecord& element, int stored_angle, Pivot pivot)
{
    const RECT box = geo_get_element_box(scene, element);
    const Middle about = pivot_of(box, pivot);
    const int by = stored_angle - element.angle;
    const RECT place = turned(box, about, by);
    const LabelPoint corner = element.uncut_corner();
    const RECT picture = {corner.x, corner.y, corner.x + cut(element.orig_width / dots_per_unit),
                          corner.y + cut(element.orig_height / dots_per_unit)};

    element.angle = stored_angle;
    if (by % 180 != 0 && element.points && element.has_style(style_mirrored))  // points are mirrored after they turned
        element.points.set(shape_turn_points(*element.points, 180));
    move_corner_to(element, {place.left, place.top}, geo_get_element_box(scene, element));
    if (!element.is_cut_picture())
        return;
    const RECT turned_picture = turned(picture, about, by);
    element.set_uncut_corner(turned_picture.left, turned_picture.top);
    if (by % 180 != 0)
        std::swap(element.orig_width, element.orig_height);
}

void geo_set_picture_size(ElementRecord& picture, SIZE unturned_dots)
{
    picture.pic_width = unturned_dots.cx;
    picture.pic_height = unturned_dots.cy;
    picture.size_kept = 1;
    const auto outline = geo_get_turned_corners({0, 0}, unturned_dots, picture.angle);
    const RECT box = geo_get_bounds(outline);
    picture.box_width = width_of(box), picture.box_height = height_of(box);
}

static void turn_text_shape(const Scene& scene, ElementRecord& shape, int stored_angle,
                            const std::array<POINT, 4>& corners)
{
    shape.angle = stored_angle;
    const RECT place = geo_label_rect(scene.view, geo_get_bounds(corners));
    move_corner_to(shape, {place.left, place.top}, geo_get_element_box(scene, shape));
}

// A picture that had room on the label and is too large for it now is made smaller.
static void turn_picture(const Scene& scene, ElementRecord& picture, int stored_angle,
                         const std::array<POINT, 4>& corners)
{
    const int width = scene.view.label_width_px, height = scene.view.label_height_px;  // units: the view's zoom is 1
    const RECT before = geo_get_element_box(scene, picture);
    const bool must_fit =
        width_of(before) <= width && height_of(before) <= height && !picture.has_state(state_may_leave_label);
    const SIZE size = geo_get_unturned_picture_size(picture);
    picture.angle = stored_angle;
    geo_set_picture_size(picture, size);
    RECT box = geo_get_element_box(scene, picture);
    if (must_fit && (width_of(box) > width || height_of(box) > height)) {
        const double scale = std::min(double(width) / width_of(box), double(height) / height_of(box));
        geo_set_picture_size(picture, {std::max(cut(size.cx * scale), 1), std::max(cut(size.cy * scale), 1)});
        box = geo_get_element_box(scene, picture);
    }

    const RECT place = geo_label_rect(scene.view, geo_get_bounds(corners));
    const LONG left = place.left + std::max(width_of(place) - width_of(box), 0) / 2,
               top = place.top + std::max(height_of(place) - height_of(box), 0) / 2;
    move_corner_to(picture,
                   {std::max<LONG>(std::min<LONG>(left, width - width_of(box)), 0),
                    std::max<LONG>(std::min<LONG>(top, height - height_of(box)), 0)},
                   box);
}

bool geo_turn_element(const Scene& scene, ElementRecord& element, int angle, Pivot pivot)
{
    if (element.kind == ElementKind::shape || element.pair_index != 0)
        return false;
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const Scene unit_scene = {scene.document, units};
    angle = geo_possible_angle(scene.document, element, angle);
    const int stored_angle = (angle + scene.view.orientation) % 360;
    const auto corners = geo_get_rotation_outline(unit_scene, element, angle, pivot);

    ElementRecord turned = element;
    if (turned.is_picture()) {
        turn_picture(unit_scene, turned, stored_angle, corners);
    } else if (turned.kind == ElementKind::text_shape) {
        turn_text_shape(unit_scene, turned, stored_angle, corners);
    } else if (geo_turns_about_start(turned)) {
        const POINT start = geo_label_point(units, corners[0]);
        turned.angle = stored_angle;
        if (!turned.is_arc_text())
            geo_move_element(turned, start.x - turned.left, start.y - turned.top);
    } else {
        turn_box(unit_scene, turned, stored_angle, pivot);
    }
    if (!turned.is_picture() && !geo_stays_on_label(scene, element, turned))
        return false;
    element = std::move(turned);
    return true;
}
