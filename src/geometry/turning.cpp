#include "geometry/turning.h"

#include <algorithm>

#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "picture/cutouts.h"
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
    if (element.is_cut_picture())
        return static_cast<bool>(element.bitmap);  // of which it then shows a part
    return element.has_trait(trait_turns_freely) && !element.is_barcode();
}

int geo_possible_angle(const Document& document, const ElementRecord& element, int angle)
{
    if (element.kind == ElementKind::shape)
        return 0;
    return is_turned_freely(document, element) ? angle % 360 : angle % 360 / 90 * 90;
}

// Where the pivot lies on the unturned label. It follows from the element alone, so that who turns to and fro gets back
// what was there.
static POINT pivot_of(const Scene& units, const ElementRecord& element, Pivot pivot)
{
    if (pivot == Pivot::middle) {
        const RECT box = geo_get_element_box(units, element);
        return {(box.left + box.right) >> 1, (box.top + box.bottom) >> 1};  // down, also beyond the edge
    }
    const int present = geo_add_orientation(units.view, element.angle);
    const auto corners = geo_get_rotation_outline(units, element, present, pivot);
    return geo_label_point(units.view, corners[pivot == Pivot::start ? 0 : 3]);
}

static void turn_uncut_picture(ElementRecord& cut_picture, const RECT& part, int by)
{
    const LabelPoint corner = cut_picture.uncut_corner();
    const RECT whole = {corner.x, corner.y, corner.x + cut(cut_picture.orig_width / dots_per_unit),
                        corner.y + cut(cut_picture.orig_height / dots_per_unit)};
    View turn;
    turn.orientation = 360 - by;
    const RECT turned_part = geo_orient_rect(turn, part), turned_whole = geo_orient_rect(turn, whole);
    cut_picture.set_uncut_corner(cut_picture.left + turned_whole.left - turned_part.left,
                                 cut_picture.top + turned_whole.top - turned_part.top);
    if (by % 180 != 0)
        std::swap(cut_picture.orig_width, cut_picture.orig_height);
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

// A picture that had room on the label and is too large for it now is made smaller.
static void turn_picture(const Scene& units, ElementRecord& picture, int stored_angle)
{
    const int width = units.view.label_width_px, height = units.view.label_height_px;
    const RECT before = geo_get_element_box(units, picture);
    const bool must_fit =
        width_of(before) <= width && height_of(before) <= height && !picture.has_state(state_may_leave_label);
    const SIZE size = geo_get_unturned_picture_size(picture);
    picture.angle = stored_angle;
    geo_set_picture_size(picture, size);
    const RECT box = geo_get_element_box(units, picture);
    if (must_fit && (width_of(box) > width || height_of(box) > height)) {
        const double scale = std::min(double(width) / width_of(box), double(height) / height_of(box));
        geo_set_picture_size(picture, {std::max(cut(size.cx * scale), 1), std::max(cut(size.cy * scale), 1)});
    }
}

static void turn_in_place(const Scene& units, ElementRecord& element, int stored_angle)
{
    if (element.is_picture())
        return turn_picture(units, element, stored_angle);
    const int by = (stored_angle - element.angle + 360) % 360;
    const bool is_outline = element.kind == ElementKind::polygon || element.kind == ElementKind::polygon_picture;
    if (by % 180 != 0 && is_outline && element.points && element.has_style(style_mirrored))
        element.points.set(shape_turn_points(*element.points, 180));  // they are mirrored after they turned
    if (element.is_cut_picture())
        turn_uncut_picture(element, geo_get_element_box(units, element), by);
    element.angle = stored_angle;
}

bool geo_turn_element(const Scene& scene, ElementRecord& element, int angle, Pivot pivot)
{
    if (element.kind == ElementKind::shape || element.pair_index != 0)
        return false;
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const Scene unit_scene = {scene.document, units};
    const int stored_angle = (geo_possible_angle(scene.document, element, angle) + scene.view.orientation) % 360;

    const bool must_be_cropped = element.is_cut_picture() && stored_angle % 90 != 0;
    const ElementRecord before = must_be_cropped ? shape_cropped_picture(element) : element;
    ElementRecord turned = before;
    turn_in_place(unit_scene, turned, stored_angle);
    if (!turned.is_arc_text()) {
        const POINT from = pivot_of(unit_scene, turned, pivot), to = pivot_of(unit_scene, before, pivot);
        geo_move_element(turned, to.x - from.x, to.y - from.y);
    }
    if (turned.is_picture())
        geo_bring_onto_label(scene, before, turned);
    else if (!geo_stays_on_label(scene, before, turned))
        return false;
    element = std::move(turned);
    return true;
}
