#include "picture/cutouts.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "picture/picture_element.h"
#include "picture/shapes.h"
#include "support/gdi.h"
#include "support/measure.h"

// A part of a picture: where its sides lie, as shares of the whole
struct Part {
    double left = 0, top = 0, right = 1, bottom = 1;

    Part mirrored() const { return {1 - right, top, 1 - left, bottom}; }
    Part turned() const { return {top, 1 - right, bottom, 1 - left}; }  // by a quarter, counter-clockwise
};

static Part as_seen(Part part, const ElementRecord& picture)
{
    if (picture.has_style(style_mirrored))
        part = part.mirrored();
    for (int angle = picture.angle; angle >= 90; angle -= 90)
        part = part.turned();
    return part;
}

static Part as_stored(Part seen, const ElementRecord& picture)
{
    for (int angle = picture.angle; angle > 0 && angle < 360; angle += 90)
        seen = seen.turned();
    return picture.has_style(style_mirrored) ? seen.mirrored() : seen;
}

constexpr double outline_steps = 4096;  // of a picture's sides, in which its outline is kept

// A polygon may reach beyond its picture, of which no more can be shown than there is.
static void keep_box_on_picture(ElementRecord& part, LabelPoint corner, double whole_width, double whole_height)
{
    const auto keep = [](int& from, int& extent, int first, double whole) {
        const int last = first + std::max(cut(whole), 1), to = std::clamp(from + extent, first + 1, last);
        from = std::clamp(from, first, last - 1);
        extent = to - from;
    };
    keep(part.left, part.box_width, corner.x, whole_width);
    keep(part.top, part.box_height, corner.y, whole_height);
}

static std::vector<LabelPoint> seen_points(const ElementRecord& polygon)
{
    std::vector<LabelPoint> points = shape_turn_points(*polygon.points, polygon.angle);
    return polygon.has_style(style_mirrored) ? shape_mirror_points(std::move(points)) : points;
}

// The outline of a polygon picture, for one that shows this box of it
static std::vector<LabelPoint> outline_in_box(const ElementRecord& polygon_picture, const ElementRecord& box)
{
    std::vector<LabelPoint> points = seen_points(polygon_picture);
    for (LabelPoint& point : points) {
        const double x = double(polygon_picture.left + point.x - box.left) / box.box_width,
                     y = double(polygon_picture.top + point.y - box.top) / box.box_height;
        const Part stored = as_stored({x, y, x, y}, polygon_picture);
        point = {rounded(stored.left * outline_steps), rounded(stored.top * outline_steps)};
    }
    return points;
}

std::vector<SidePart> shape_picture_outline(const ElementRecord& picture)
{
    std::vector<SidePart> outline;
    if (picture.points) {
        for (const LabelPoint& point : *picture.points) {
            const double across = point.x / outline_steps - 0.5;
            outline.push_back({picture.has_style(style_mirrored) ? -across : across, point.y / outline_steps - 0.5});
        }
    } else if (picture.cut_shape != 0) {
        for (int degrees = 0; degrees < 360; ++degrees) {
            const double along = degrees * std::numbers::pi / 180;
            outline.push_back({std::cos(along) / 2, std::sin(along) / 2});
        }
    }
    return outline;
}

ElementRecord shape_cropped_picture(const ElementRecord& cut_picture)
{
    ElementRecord picture = cut_picture;
    const LabelPoint corner = cut_picture.uncut_corner();
    const double whole_width = cut_picture.orig_width / dots_per_unit,
                 whole_height = cut_picture.orig_height / dots_per_unit;
    if (cut_picture.angle % 180 != 0)
        std::swap(picture.box_width, picture.box_height);
    if (cut_picture.points) {
        keep_box_on_picture(picture, corner, whole_width, whole_height);
        picture.points.set(outline_in_box(cut_picture, picture));
        picture.set_style(style_no_point_handles, false);
    }
    const double left = (picture.left - corner.x) / whole_width, top = (picture.top - corner.y) / whole_height;
    const Part part = as_stored(
        {left, top, left + picture.box_width / whole_width, top + picture.box_height / whole_height}, cut_picture);
    const int width = picture.bitmap.width(), height = picture.bitmap.height();
    picture.crop = {rounded(part.left * width), rounded(part.top * height),
                    std::max(rounded((part.right - part.left) * width), 1),
                    std::max(rounded((part.bottom - part.top) * height), 1)};
    picture.set_style(style_cropped, true);
    picture.kind = ElementKind::picture;
    picture.box_width = cut(std::ceil(picture.box_width * dots_per_unit));
    picture.box_height = cut(std::ceil(picture.box_height * dots_per_unit));
    pic_take_size_from_box(picture);
    picture.set_uncut_corner(0, 0);
    picture.orig_width = picture.orig_height = 0;
    picture.cut_shape = cut_picture.cut_shape == 2 ? 2 : 0;  // all of its box is seen, or an ellipse
    return picture;
}

static ElementRecord uncropped_picture(const ElementRecord& cropped)
{
    ElementRecord picture = cropped;
    const auto& [x, y, width, height] = cropped.crop;
    const double across = picture.bitmap.width(), down = picture.bitmap.height();
    const Part part = as_seen({x / across, y / down, (x + width) / across, (y + height) / down}, cropped);
    picture.box_width = rounded(cropped.box_width / (part.right - part.left));
    picture.box_height = rounded(cropped.box_height / (part.bottom - part.top));
    picture.move_to({nearest(cropped.left - part.left * picture.box_width / dots_per_unit),
                     nearest(cropped.top - part.top * picture.box_height / dots_per_unit)});
    pic_take_size_from_box(picture);
    picture.set_style(style_cropped, false);
    picture.crop = {0, 0, picture.bitmap.width(), picture.bitmap.height()};
    picture.cut_shape = 0;
    picture.points.reset();
    return picture;
}

ElementRecord shape_uncut_picture(const ElementRecord& element)
{
    const bool is_cropped = element.is_picture() && element.has_style(style_cropped) && element.crop[2] > 0 &&
                            element.crop[3] > 0 && element.bitmap && element.angle % 90 == 0;
    if (is_cropped)
        return uncropped_picture(element);
    if (!element.is_cut_picture())
        return element;
    ElementRecord picture = element;
    picture.kind = ElementKind::picture;
    picture.move_to(element.uncut_corner());
    picture.box_width = element.orig_width;
    picture.box_height = element.orig_height;
    picture.size_kept = 1;
    pic_take_size_from_box(picture);
    picture.set_uncut_corner(0, 0);
    picture.orig_width = picture.orig_height = picture.cut_shape = 0;
    picture.points.reset();
    picture.set_style(style_no_point_handles, false);
    return picture;
}

static void keep_uncut_place(ElementRecord& element, const ElementRecord& picture)
{
    element.set_uncut_corner(picture.left, picture.top);
    element.orig_width = picture.box_width;
    element.orig_height = picture.box_height;
    element.size_kept = 1;
}

bool shape_has_parts(const ElementRecord& picture) { return pic_is_image(picture) && picture.has_trait(trait_file); }

bool shape_can_be_cut_out(const ElementRecord& picture) { return shape_has_parts(picture) && picture.angle % 90 == 0; }

bool shape_can_be_cropped(const View& view, const ElementRecord& picture)
{
    return shape_can_be_cut_out(picture) && (picture.angle - view.orientation) % 360 == 0;
}

// Where a picture is seen, a cropped one too
static RECT shown_box(const ElementRecord& picture)
{
    const bool is_cut = picture.kind == ElementKind::cut_picture;
    SIZE size = {is_cut ? picture.box_width : cut(picture.box_width / dots_per_unit),
                 is_cut ? picture.box_height : cut(picture.box_height / dots_per_unit)};
    if (is_cut && picture.angle % 180)  // the box turns with the element
        std::swap(size.cx, size.cy);
    return {picture.left, picture.top, picture.left + size.cx, picture.top + size.cy};
}

bool shape_crop_picture(const View& view, ElementRecord& picture, const ElementRecord& shape)
{
    if (!shape_can_be_cropped(view, picture))
        return false;
    const ElementRecord whole = shape_uncut_picture(picture);
    const LabelPoint a = shape.first_end(), b = shape.second_end();
    const RECT shown = shown_box(whole), box = box_between({a.x, a.y}, {b.x, b.y});
    RECT part;
    if (!IntersectRect(&part, &shown, &box))
        return false;

    picture = whole;
    keep_uncut_place(picture, whole);
    picture.kind = ElementKind::cut_picture;
    picture.move_to({part.left, part.top});
    picture.box_width = width_of(part);
    picture.box_height = height_of(part);
    if (picture.angle % 180)  // the box turns with the element
        std::swap(picture.box_width, picture.box_height);
    const int form = ShapeCode::of(shape).form;
    picture.cut_shape = form == form_ellipse || form == form_circle ? 2 : 1;
    return true;
}

// What of an outline lies in a box
static std::vector<LabelPoint> outline_within(std::vector<LabelPoint> outline, const RECT& box)
{
    const auto keep = [&](auto depth) {  // of points, from a side of the box
        std::vector<LabelPoint> kept;
        for (size_t i = 0; i < outline.size(); ++i) {
            const LabelPoint from = i > 0 ? outline[i - 1] : outline.back(), to = outline[i];
            const double before = depth(from), after = depth(to);
            if ((before < 0) != (after < 0)) {
                const double way = before / (before - after);
                kept.push_back({rounded(from.x + way * (to.x - from.x)), rounded(from.y + way * (to.y - from.y))});
            }
            if (after >= 0)
                kept.push_back(to);
        }
        outline = std::move(kept);
    };
    keep([&](LabelPoint point) { return point.x - box.left; });
    keep([&](LabelPoint point) { return point.y - box.top; });
    keep([&](LabelPoint point) { return box.right - point.x; });
    keep([&](LabelPoint point) { return box.bottom - point.y; });
    if (!outline.empty() && outline.front() != outline.back())
        outline.push_back(outline.front());
    return outline;
}

bool shape_cut_out_picture(ElementRecord& picture, const ElementRecord& polygon)
{
    if (!shape_can_be_cut_out(picture) || !polygon.points)
        return false;
    const ElementRecord whole = shape_uncut_picture(picture);
    std::vector<LabelPoint> outline = seen_points(polygon);
    for (LabelPoint& point : outline)
        point = {polygon.left + point.x, polygon.top + point.y};
    outline = outline_within(std::move(outline),  // what was cropped away does not come back
                             shown_box(picture.kind == ElementKind::polygon_picture ? whole : picture));
    const SIZE seen = shape_points_extent(outline);
    if (seen.cx == 0 || seen.cy == 0)
        return false;
    const LabelPoint corner = {std::ranges::min(outline, {}, &LabelPoint::x).x,
                               std::ranges::min(outline, {}, &LabelPoint::y).y};
    for (LabelPoint& point : outline)
        point = {point.x - corner.x, point.y - corner.y};
    if (whole.has_style(style_mirrored))
        outline = shape_mirror_points(std::move(outline));

    picture = whole;
    keep_uncut_place(picture, whole);
    picture.kind = ElementKind::polygon_picture;
    picture.move_to(corner);
    picture.points.set(shape_turn_points(std::move(outline), (360 - whole.angle) % 360));
    const SIZE box = shape_points_extent(*picture.points);
    picture.box_width = box.cx;
    picture.box_height = box.cy;
    picture.set_style(style_no_point_handles, polygon.has_style(style_no_point_handles));
    return true;
}
