#include "geometry/resizing.h"

#include <algorithm>
#include <cmath>

#include "barcode/special_fields.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/quarter_turn.h"
#include "geometry/text_box_layout.h"
#include "kits/imaging/dib_transform.h"
#include "picture/shapes.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/arc_text.h"

static int whole(double value) { return std::clamp(nearest(value), -32768, 32767); }

struct Scale {
    double x = 1, y = 1;
    Scale crosswise(bool swap) const { return swap ? Scale{y, x} : *this; }
};

static void change_points(PointList& list, const auto& changed)
{
    if (!list)
        return;
    std::vector<LabelPoint> points = *list;
    std::ranges::transform(points, points.begin(), changed);
    list.set(std::move(points));
}

static void scale_box(ElementRecord& element, Scale scale)
{
    element.box_width = whole(element.box_width * scale.x);
    element.box_height = whole(element.box_height * scale.y);
}

// Until a size is kept, the pixels of a picture are its dots.
static void keep_size(ElementRecord& picture)
{
    const SIZE unturned = geo_get_unturned_picture_size(picture);
    picture.pic_width = unturned.cx, picture.pic_height = unturned.cy;
    if (!picture.size_kept && picture.bitmap) {
        const SIZE size = pic_rotated_size(picture.bitmap, picture.angle);
        picture.box_width = size.cx, picture.box_height = size.cy;
    }
    picture.size_kept = 1;
}

static void scale_uncut_picture(ElementRecord& element, Scale on_label)
{
    element.orig_width = whole(element.orig_width * on_label.x);
    element.orig_height = whole(element.orig_height * on_label.y);
    const LabelPoint corner = element.uncut_corner();
    element.set_uncut_corner(whole(element.left - (element.left - corner.x) * on_label.x),
                             whole(element.top - (element.top - corner.y) * on_label.y));
}

// As many as it takes for a picture to be seen that long
static int dots_for(double units) { return whole(std::ceil(nearest(units) * dots_per_unit)); }

// `own` is along the element as it was made, `on_label` along the unturned label.
static void scale_element_size(ElementRecord& element, Scale own, Scale on_label)
{
    if (element.is_picture()) {
        if (!element.size_kept && !element.bitmap)
            return;  // it gets its size when its file is found
        keep_size(element);
        element.pic_width = whole(element.pic_width * own.x), element.pic_height = whole(element.pic_height * own.y);
        const SIZE size = geo_get_label_size(element);
        element.box_width = dots_for(size.cx * on_label.x), element.box_height = dots_for(size.cy * on_label.y);
        return;
    }
    element.size_kept = 1;
    scale_box(element, own);
    for (PointList* points : {&element.points, &element.points2})
        change_points(*points, [&](LabelPoint point) {
            return LabelPoint{nearest(point.x * own.x), nearest(point.y * own.y)};
        });
    if (element.is_cut_picture())
        scale_uncut_picture(element, on_label);
}

// Slanted pictures grow along the side that is nearer to where they are dragged.
static bool stands(int angle) { return angle % 180 > 45 && angle % 180 < 135; }

void geo_resize_element(const Scene& scene, ElementRecord& element, const RECT& from, const RECT& to, BoxSide side)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const Scene unit_scene = {scene.document, units};
    const RECT before = geo_get_element_view_box(unit_scene, element);
    const double zoom = scene.view.zoom;
    const SIZE grown = {nearest((width_of(to) - width_of(from)) * zoom),
                        nearest((height_of(to) - height_of(from)) * zoom)};
    if (width_of(before) <= 0 || height_of(before) <= 0 || width_of(before) + grown.cx < 1 ||
        height_of(before) + grown.cy < 1)
        return;

    const int angle = geo_add_orientation(scene.view, element.angle);
    const Scale seen = {1 + grown.cx / double(width_of(before)), 1 + grown.cy / double(height_of(before))};
    if (element.is_edit_box()) {  // its caption stays as wide as it is, and its height comes from its font
        const SIZE own = angle % 180 == 0 ? grown : SIZE{grown.cy, grown.cx};
        element.box_width = whole(element.box_width + own.cx);
        if (geo_holds_record_picture(element))
            element.box_height = whole(element.box_height + own.cy);
    } else
        scale_element_size(element, seen.crosswise(stands(angle)), seen.crosswise(!scene.view.is_upright()));

    const RECT after = geo_get_element_view_box(unit_scene, element);
    const POINT way = {side.x < 0 ? before.right - after.right : before.left - after.left,
                       side.y < 0 ? before.bottom - after.bottom : before.top - after.top};
    const POINT on_label = geo_label_direction(scene.view, way);
    geo_move_element(element, on_label.x, on_label.y);
}

void geo_fit_text_to_size(const Scene& scene, ElementRecord& text, SIZE size)
{
    constexpr double dots_per_line = 2.8;  // a line is somewhat higher than its letters
    constexpr int step = 4, smallest = -25;
    text.set_letter_height(whole(-size.cy * dots_per_line));
    const auto width = [&] { return geo_measure_char_advances(scene, text) * scene.view.zoom; };
    while (text.letter_height() + step < smallest && width() > size.cx)
        text.set_letter_height(text.letter_height() + step);
}

static void scale_text(const Scene& scene, ElementRecord& text, double factor)
{
    const ElementRecord before = text;
    const int widest = cut(geo_measure_char_advances(scene, text) * factor);
    text.set_letter_height(std::min(cut(text.letter_height() * factor), -1));
    text.set_spacing(whole(std::floor(text.spacing() * factor)));
    text.set_first_spacing(whole(std::floor(text.first_spacing() * factor)));
    text.arc_radius = cut(text.arc_radius * factor);
    text.arc_extra = cut(text.arc_extra * factor);
    if (text.arc_amount != 0)
        return text_keep_arc_middle(before, text);  // letters of another size are not exactly in proportion
    while (text.letter_height() < -1 && geo_measure_char_advances(scene, text) > widest)
        text.set_letter_height(text.letter_height() + 1);
}

// What could be read can be read still, also where rounding breaks the lines at other places.
static void scale_text_box(ElementRecord& text_box, double letters, Scale sides)
{
    const size_t missing = textbox_missing_text(text_box).size();
    text_box.set_letter_height(std::min(cut(text_box.letter_height() * letters), -1));
    scale_box(text_box, sides);
    while (text_box.letter_height() < -1 && textbox_missing_text(text_box).size() > missing)
        text_box.set_letter_height(text_box.letter_height() + 1);
}

// A drawing looks the same, only larger or smaller. Pens of 0 are the thinnest already, and dotted ones have no others.
static void scale_lines(ElementRecord& shape, double factor)
{
    if (shape.pen_style() == PS_SOLID)
        shape.set_pen_width(std::max(nearest(shape.pen_width() * factor), std::min(shape.pen_width(), 1)));
    if (const int form = ShapeCode::of(shape).form; form == form_rounded_rectangle || form == form_rounded_square)
        shape.set_corner_mm(std::max(nearest(shape.corner_mm() * factor), std::min(shape.corner_mm(), 1)));
}

void geo_scale_element(const Scene& scene, ElementRecord& element, double factor, LabelPoint pivot)
{
    const auto scaled = [&](LabelPoint point) {
        return LabelPoint{cut((point.x - pivot.x) * factor) + pivot.x, cut((point.y - pivot.y) * factor) + pivot.y};
    };
    const LabelPoint place = scaled({element.left, element.top});
    if (element.kind == ElementKind::shape) {
        element.set_ends(scaled(element.first_end()), scaled(element.second_end()));
        scale_lines(element, factor);
        return shape_update_line_bounds(element);
    }
    if (element.is_plain_text() || element.kind == ElementKind::db_field || element.is_edit_box())
        scale_text(scene, element, factor);
    if (element.is_drawn())
        scale_lines(element, factor);
    if (element.kind == ElementKind::text_box)
        scale_text_box(element, factor, {factor, factor});
    else if (!element.is_plain_text()) {
        const auto barcode = element.kind == ElementKind::db_field
                                 ? dbs_barcode_of_field(scene.document.database.field_name(element.db_table))
                                 : std::nullopt;
        double along = factor;
        if (barcode && element.usual_width() == 0)
            along = 1;
        else if (barcode) {  // on a small label bars stay readable
            const double narrowest = element.usual_width() * bc_row(*barcode).narrowest_mm / bc_row(*barcode).bar_mm;
            along = std::max(factor, std::min(std::ceil(narrowest) / std::max(element.box_width, 1), 1.0));
        }
        scale_element_size(element, {along, factor}, {along, factor});
    }
    geo_move_element(element, place.x - element.left, place.y - element.top);
}

void geo_fit_edit_box_to_font(const Scene& scene, ElementRecord& element)
{
    constexpr int round_text = 9, behind_text = 22;  // units
    if (!element.is_edit_box())
        return;
    ElementRecord text = element;
    text.kind = ElementKind::text;
    const int height = cut(geo_get_element_size(scene, text).cy * scene.view.zoom) + round_text;
    const int width = cut(geo_measure_char_advances(scene, text) * scene.view.zoom) + round_text + behind_text;
    if (element.box_width < width - 6)
        element.box_width = element.right = width;
    element.box_height = element.bottom = height;
}

bool geo_is_stretched(const ElementRecord& element)
{
    return element.kind == ElementKind::text_box ||
           (element.kind == ElementKind::shape && !is_square_form(ShapeCode::of(element).form));
}

bool geo_is_sign(const ElementRecord& element)
{
    return element.has_picture() || (element.is_drawn() && !geo_is_stretched(element));
}

// What a label gains beside its larger contents lies before and behind a sign as the room there did: one at the edge
// stays there, and one in the middle or a little off it as well. The narrow gaps beside a large one tell less.
static int place_of_sign(int place, int extent, int room, double growth, double least)
{
    const double part = std::min(extent / std::max<double>(room, 1), 1.0);
    const double before = part < 1 ? std::clamp(place / double(room - extent), 0.0, 1.0) : 0.5;
    return nearest(place * least + room * (growth - least) * std::lerp(before, 0.5, part * part * part));
}

static bool has_circle_on_label(const Scene& scene, const ElementRecord& element)
{
    if (!element.is_arc_text() || element.is_circle_part())
        return false;
    const ArcSize arc = geo_get_arc_size(scene, element);
    return 2 * (arc.radius + arc.height) <= std::min(scene.view.label_width_px, scene.view.label_height_px);
}

// Where what is seen of an element begins. The circle of a bent text may lie far beyond the label.
static LabelPoint seen_corner(const Scene& scene, const ElementRecord& element)
{
    if (!geo_is_sign(element) && (!element.is_arc_text() || element.is_circle_part()))
        return {element.left, element.top};
    const RECT seen = geo_is_sign(element) ? geo_get_element_box(scene, element) : geo_get_exact_box(scene, element);
    return {seen.left, seen.top};
}

static LabelPoint circle_centre(const Scene& scene, const ElementRecord& text)
{
    const POINT centre = geo_get_arc_centre(scene, text);
    return {centre.x, centre.y};
}

// Where widths are rounded, a frame near the edge would stick out.
static void keep_pen_on_label(const View& view, const ElementRecord& before, ElementRecord& shape, LabelGrowth growth,
                              LabelPoint pivot)
{
    const int half_pen = (shape.pen_width() + 1) / 2, half_before = before.pen_width() / 2;
    const auto inside = [=](int place, int place_before, int first, int extent, double grown) {
        const int last = first + extent, last_now = first + cut(extent * grown);
        const bool was_inside = place_before - half_before >= first && place_before + half_before <= last;
        return was_inside ? std::min(std::max(place, first + half_pen), last_now - half_pen) : place;
    };
    const auto point_inside = [&](LabelPoint point, LabelPoint point_before) {
        return LabelPoint{inside(point.x, point_before.x, pivot.x, view.label_width_px - 2 * pivot.x, growth.x),
                          inside(point.y, point_before.y, pivot.y, view.label_height_px - 2 * pivot.y, growth.y)};
    };
    shape.set_ends(point_inside(shape.first_end(), before.first_end()),
                   point_inside(shape.second_end(), before.second_end()));
    geo_make_ends_square(shape);
    shape_update_line_bounds(shape);
}

void geo_scale_with_label(const Scene& scene, ElementRecord& element, LabelGrowth growth, LabelPoint pivot)
{
    const auto placed = [&](LabelPoint point) {
        return LabelPoint{cut((point.x - pivot.x) * growth.x) + pivot.x, cut((point.y - pivot.y) * growth.y) + pivot.y};
    };
    const double least = std::min(growth.x, growth.y);
    const ElementRecord before = element;
    if (element.kind == ElementKind::shape && geo_is_stretched(element)) {
        element.set_ends(placed(element.first_end()), placed(element.second_end()));
        scale_lines(element, least);
    } else {
        const auto point_of = has_circle_on_label(scene, element) ? circle_centre : seen_corner;
        LabelPoint place = placed(point_of(scene, element));
        if (geo_is_sign(element)) {
            const RECT box = geo_get_element_box(scene, element);
            const View& label = scene.view;
            place = {pivot.x + place_of_sign(box.left - pivot.x, width_of(box), label.label_width_px - 2 * pivot.x,
                                             growth.x, least),
                     pivot.y + place_of_sign(box.top - pivot.y, height_of(box), label.label_height_px - 2 * pivot.y,
                                             growth.y, least)};
        }
        if (geo_is_stretched(element))
            scale_text_box(element, least, Scale{growth.x, growth.y}.crosswise(element.angle % 180 != 0));
        else
            geo_scale_element(scene, element, least, {element.left, element.top});
        const LabelPoint now = point_of(scene, element);
        geo_move_element(element, place.x - now.x, place.y - now.y);
    }
    if (element.kind == ElementKind::shape)
        keep_pen_on_label(scene.view, before, element, growth, pivot);
}

static RECT points_box(const PointList& upper, const PointList& lower)
{
    RECT box = {LONG_MAX, LONG_MAX, LONG_MIN, LONG_MIN};
    for (const PointList* list : {&upper, &lower}) {
        if (!*list)
            continue;
        for (const LabelPoint& point : **list)
            box = {std::min<LONG>(box.left, point.x), std::min<LONG>(box.top, point.y),
                   std::max<LONG>(box.right, point.x), std::max<LONG>(box.bottom, point.y)};
    }
    return box;
}

void geo_set_points(const Scene& scene, ElementRecord& element, PointList points, PointList lower_curve)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const Scene unit_scene = {scene.document, units};
    const RECT before = geo_get_element_view_box(unit_scene, element), box = points_box(points, lower_curve);
    for (PointList* list : {&points, &lower_curve})
        change_points(*list, [&](LabelPoint point) { return LabelPoint{point.x - box.left, point.y - box.top}; });
    element.points = std::move(points), element.points2 = std::move(lower_curve);
    element.box_width = width_of(box), element.box_height = height_of(box);

    const RECT after = geo_get_element_view_box(unit_scene, element);
    const POINT way =
        geo_label_direction(scene.view, {before.left + box.left - after.left, before.top + box.top - after.top});
    const LabelPoint picture = element.uncut_corner();
    geo_move_element(element, way.x, way.y);
    if (element.kind == ElementKind::polygon_picture)  // only its outline has changed
        element.set_uncut_corner(picture.x, picture.y);
}
