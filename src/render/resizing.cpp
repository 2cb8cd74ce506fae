#include "render/resizing.h"

#include <algorithm>
#include <cmath>

#include "kits/imaging/dib_transform.h"
#include "picture/shapes.h"
#include "render/element_box.h"
#include "render/element_size.h"
#include "render/groups.h"
#include "render/orientation.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/text_metrics.h"

static int16_t whole(double value) { return static_cast<int16_t>(std::clamp(rounded(value), -32768, 32767)); }

RECT geo_drag_box(const RECT& box, BoxSide side, POINT way, SIZE smallest, bool keeps_ratio)
{
    const int width = width_of(box), height = height_of(box);
    int new_width = std::max<int>(width + side.x * way.x, smallest.cx);
    int new_height = std::max<int>(height + side.y * way.y, smallest.cy);
    if (keeps_ratio && side.x != 0 && side.y != 0 && width > 0 && height > 0) {
        const double least = std::max(smallest.cx / double(width), smallest.cy / double(height));
        const double factor = std::max(std::min(new_width / double(width), new_height / double(height)), least);
        new_width = rounded(width * factor), new_height = rounded(height * factor);
    }
    RECT dragged = {box.left, box.top, box.left + new_width, box.top + new_height};
    OffsetRect(&dragged, side.x < 0 ? width - new_width : 0, side.y < 0 ? height - new_height : 0);
    return dragged;
}

static bool is_barcode(const ElementRecord& element)
{
    return element.kind == ElementKind::barcode || element.kind == ElementKind::running_number;
}

bool geo_keeps_ratio(const ElementRecord& element)
{
    return element.is_picture() || is_barcode(element) || element.kind == ElementKind::db_field;
}

SIZE geo_smallest_size(const ElementRecord& element)
{
    if (is_barcode(element))
        return {20, element.shows_barcode_text() ? 25 : 20};
    if (element.is_edit_box())
        return {20, 20};
    return element.kind == ElementKind::polygon_picture ? SIZE{1, 1} : SIZE{10, 10};
}

struct Scale {
    double x = 1, y = 1;
    Scale crosswise(bool swap) const { return swap ? Scale{y, x} : *this; }
};

static void scale_points(PointList& list, Scale scale)
{
    if (!list)
        return;
    std::vector<LabelPoint> points = *list;
    for (LabelPoint& point : points)
        point = {rounded(point.x * scale.x), rounded(point.y * scale.y)};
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
    if (!picture.size_kept && picture.bitmap) {
        const SIZE size = pic_rotated_size(picture.bitmap, picture.angle);
        picture.box_width = static_cast<int16_t>(size.cx), picture.box_height = static_cast<int16_t>(size.cy);
    }
    if (picture.pic_width == 0 && picture.bitmap) {
        picture.pic_width = static_cast<int16_t>(picture.bitmap.width());
        picture.pic_height = static_cast<int16_t>(picture.bitmap.height());
    }
    picture.size_kept = 1;
}

static void scale_uncut_picture(ElementRecord& element, Scale on_label)
{
    element.orig_width = whole(element.orig_width * on_label.x);
    element.orig_height = whole(element.orig_height * on_label.y);
    element.font_width = whole(element.left - (element.left - element.font_width) * on_label.x);
    element.font_height = whole(element.top - (element.top - element.font_height) * on_label.y);
}

// `own` is along the element as it was made, `on_label` along the unturned label.
static void scale_element_size(ElementRecord& element, Scale own, Scale on_label)
{
    if (element.is_picture()) {
        keep_size(element);
        element.pic_width = whole(element.pic_width * own.x), element.pic_height = whole(element.pic_height * own.y);
        return scale_box(element, on_label);
    }
    element.size_kept = 1;
    scale_box(element, own);
    scale_points(element.points, own);
    scale_points(element.points2, own);
    if (element.kind == ElementKind::cut_picture || element.kind == ElementKind::polygon_picture)
        scale_uncut_picture(element, on_label);
}

static View unit_view(const Scene& scene)
{
    View view = scene.view;
    view.zoom = 1;
    geo_apply_label_size(scene.document, view);
    return view;
}

void geo_resize_element(const Scene& scene, ElementRecord& element, const RECT& from, const RECT& to, BoxSide side)
{
    const View units = unit_view(scene);
    const Scene unit_scene = {scene.document, units};
    const RECT before = geo_get_element_view_box(unit_scene, element);
    const double zoom = scene.view.zoom;
    const SIZE grown = {rounded((width_of(to) - width_of(from)) * zoom),
                        rounded((height_of(to) - height_of(from)) * zoom)};
    if (width_of(before) <= 0 || height_of(before) <= 0 || width_of(before) + grown.cx < 1 ||
        height_of(before) + grown.cy < 1)
        return;

    const int angle = geo_add_orientation(scene.view, element.angle);
    const Scale seen = {1 + grown.cx / double(width_of(before)), 1 + grown.cy / double(height_of(before))};
    if (element.is_edit_box())  // its caption stays as wide as it is
        element.box_width = whole(element.box_width + (angle % 180 == 0 ? grown.cx : grown.cy));
    else
        scale_element_size(element, seen.crosswise(angle % 180 != 0), seen.crosswise(!scene.view.is_upright()));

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
    text.font_height = whole(-size.cy * dots_per_line);
    const auto width = [&] { return geo_measure_char_advances(scene, text) * scene.view.zoom; };
    while (text.font_height + step < smallest && width() > size.cx)
        text.font_height += step;
}

static void scale_text(const Scene& scene, ElementRecord& text, double factor)
{
    const int widest = cut(geo_measure_char_advances(scene, text) * factor);
    text.font_height = static_cast<int16_t>(std::min(cut(text.font_height * factor), -1));
    text.arc_radius = static_cast<int16_t>(cut(text.arc_radius * factor));
    text.arc_extra = static_cast<int16_t>(cut(text.arc_extra * factor));
    if (text.arc_amount != 0)
        return;
    while (text.font_height < -1 && geo_measure_char_advances(scene, text) > widest)
        ++text.font_height;
}

void geo_scale_element(const Scene& scene, ElementRecord& element, double factor, LabelPoint pivot)
{
    const auto scaled = [&](LabelPoint point) {
        return LabelPoint{cut((point.x - pivot.x) * factor) + pivot.x, cut((point.y - pivot.y) * factor) + pivot.y};
    };
    const LabelPoint place = scaled({element.left, element.top});
    if (element.kind == ElementKind::shape) {
        element.set_ends(scaled(element.first_end()), scaled(element.second_end()));
        return shape_update_line_bounds(element);
    }
    if (element.is_plain_text() || element.kind == ElementKind::db_field)
        scale_text(scene, element, factor);
    if (!element.is_plain_text())
        scale_element_size(element, {factor, factor}, {factor, factor});
    geo_move_element(element, place.x - element.left, place.y - element.top);
}
