#include "geometry/rotation_outline.h"

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "support/measure.h"

static SIZE picture_size(const View& view, const ElementRecord& picture)  // unturned, pixels
{
    const SIZE dots = geo_get_unturned_picture_size(picture);
    const double scale = dots_per_unit * view.zoom;
    return {cut(dots.cx / scale), cut(dots.cy / scale)};
}

static POINT pivot_point(const std::array<POINT, 4>& corners, Pivot pivot)
{
    if (pivot == Pivot::start)
        return corners[0];
    if (pivot == Pivot::far_corner)
        return corners[3];
    return {(corners[0].x + corners[3].x) / 2, (corners[0].y + corners[3].y) / 2};
}

static void move_corners(std::array<POINT, 4>& corners, POINT from, POINT to)
{
    for (POINT& corner : corners)
        corner = {corner.x + to.x - from.x, corner.y + to.y - from.y};
}

std::array<POINT, 4> geo_get_rotation_outline(const Scene& scene, const ElementRecord& element, int angle, Pivot pivot)
{
    std::array<POINT, 4> present = geo_get_text_outline(scene, element);
    const SIZE own = geo_get_element_size(scene, element);
    SIZE size = {own.cx + 2, own.cy + 2};
    if (element.is_picture() || element.kind == ElementKind::text_shape ||
        element.is_cut_picture()) {  // they lie in the middle of their box
        size = element.is_picture() ? picture_size(scene.view, element) : SIZE{size.cx - 2, size.cy - 2};
        present = geo_get_turned_corners({0, 0}, size, geo_add_orientation(scene.view, element.angle));
        const RECT box = geo_get_element_view_box(scene, element);
        move_corners(present, pivot_point(present, Pivot::middle),
                     {(box.left + box.right) / 2, (box.top + box.bottom) / 2});
    }
    std::array<POINT, 4> turned = geo_get_turned_corners({0, 0}, size, angle);
    move_corners(turned, pivot_point(turned, pivot), pivot_point(present, pivot));
    return turned;
}

void draw_rotation_outline(HDC dc, const Scene& scene, const ElementRecord& element, int angle, Pivot pivot)
{
    const auto corners = geo_get_rotation_outline(scene, element, angle, pivot);
    const POINT outline[] = {corners[0], corners[1], corners[3], corners[2], corners[0]};
    Polyline(dc, outline, 5);
}
