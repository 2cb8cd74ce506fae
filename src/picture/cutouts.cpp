#include "picture/cutouts.h"

#include <algorithm>

#include "picture/picture_element.h"
#include "picture/shapes.h"
#include "support/measure.h"

ElementRecord shape_uncut_picture(const ElementRecord& element)
{
    if (element.kind != ElementKind::cut_picture && element.kind != ElementKind::polygon_picture)
        return element;
    ElementRecord picture = element;
    picture.kind = ElementKind::picture;
    picture.left = static_cast<int16_t>(element.uncut_corner().x);
    picture.top = static_cast<int16_t>(element.uncut_corner().y);
    picture.box_width = element.orig_width;
    picture.box_height = element.orig_height;
    picture.size_kept = 1;
    pic_take_size_from_box(picture);
    picture.font_width = picture.font_height = picture.orig_width = picture.orig_height = picture.cut_shape = 0;
    picture.points.reset();
    picture.set_style(style_no_point_handles, false);
    return picture;
}

static void keep_uncut_place(ElementRecord& element, const ElementRecord& picture)
{
    element.font_width = picture.left;
    element.font_height = picture.top;
    element.orig_width = picture.box_width;
    element.orig_height = picture.box_height;
    element.size_kept = 1;
}

bool shape_crop_picture(const View& view, ElementRecord& picture, const ElementRecord& shape)
{
    const ElementRecord whole = shape_uncut_picture(picture);
    if ((whole.angle - view.orientation) % 360)
        return false;
    const LabelPoint a = shape.first_end(), b = shape.second_end();
    const int left = std::max<int>(std::min(a.x, b.x), whole.left), top = std::max<int>(std::min(a.y, b.y), whole.top);
    const int right = std::min(std::max(a.x, b.x), whole.left + cut(whole.box_width / dots_per_unit));
    const int bottom = std::min(std::max(a.y, b.y), whole.top + cut(whole.box_height / dots_per_unit));
    if (left >= right || top >= bottom)
        return false;

    picture = whole;
    keep_uncut_place(picture, whole);
    picture.kind = ElementKind::cut_picture;
    picture.left = static_cast<int16_t>(left);
    picture.top = static_cast<int16_t>(top);
    picture.box_width = static_cast<int16_t>(right - left);
    picture.box_height = static_cast<int16_t>(bottom - top);
    if (picture.angle % 180)  // the box turns with the element
        std::swap(picture.box_width, picture.box_height);
    const int form = ShapeCode::of(shape).form;
    picture.cut_shape = form == form_ellipse || form == form_circle ? 2 : 1;
    return true;
}

// A mirrored element mirrors its outline too: turned over once more, it is seen as it was drawn.
static void mirror_with_outline(ElementRecord& cutout)
{
    cutout.set_style(style_mirrored, true);
    const auto axis = cutout.angle % 180 == 0 ? &LabelPoint::x : &LabelPoint::y;
    std::vector<LabelPoint>& points = cutout.points.edit();
    const int extent = std::ranges::max(points, {}, axis).*axis;
    for (LabelPoint& point : points)
        point.*axis = extent - point.*axis;
}

ElementRecord shape_make_cutout_element(const ElementRecord& polygon, const ElementRecord& picture)
{
    const ElementRecord whole = shape_uncut_picture(picture);
    ElementRecord cutout = polygon;
    keep_uncut_place(cutout, whole);
    cutout.kind = ElementKind::polygon_picture;
    cutout.bitmap = whole.bitmap;
    cutout.source = whole.source;
    cutout.color = whole.color;
    if (whole.has_style(style_transparent)) {
        cutout.set_style(style_transparent, true);
        cutout.color2 = whole.color2;
    }
    if (whole.has_style(style_mirrored) && polygon.points && !polygon.points->empty())
        mirror_with_outline(cutout);
    return cutout;
}
