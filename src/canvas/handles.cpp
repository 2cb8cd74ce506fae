#include "canvas/handles.h"

#include <cstdlib>

#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "support/measure.h"

static bool is_near(POINT a, POINT b, int reach_px)
{
    return std::abs(a.x - b.x) <= reach_px && std::abs(a.y - b.y) <= reach_px;
}

struct Sides {
    int x = 0, y = 0;
};

// Corners reach along the edges, so that small pictures can be taken there too. Inside, most of the room is for moving.
static Sides edge_at(const RECT& box, POINT point)
{
    constexpr int inside_px = 2, outside_px = 5, corner_px = 10;
    const auto near_side = [](int first, int last, int at) {
        return at >= last - inside_px ? 1 : at <= first + inside_px ? -1 : 0;
    };
    const auto corner_side = [](int first, int last, int at) {
        return at > last - corner_px ? 1 : at < first + corner_px ? -1 : 0;
    };
    RECT reach = box;
    InflateRect(&reach, outside_px, outside_px);
    if (point.x < reach.left || point.x > reach.right || point.y < reach.top || point.y > reach.bottom)
        return {};
    const Sides near_sides = {near_side(box.left, box.right, point.x), near_side(box.top, box.bottom, point.y)};
    if (near_sides.x != 0)
        return {near_sides.x, corner_side(box.top, box.bottom, point.y)};
    if (near_sides.y != 0)
        return {corner_side(box.left, box.right, point.x), near_sides.y};
    return {};
}

static bool has_whole_edges(const ElementRecord& element)
{
    return element.is_picture() || element.kind == ElementKind::cut_picture || element.is_edit_box() ||
           element.is_table_value();
}

static std::optional<Handle> find_work_area_corner(const Scene& scene, POINT point)
{
    constexpr int reach_px = 5;
    const auto area = scene.document.work_area();
    if (!area)
        return std::nullopt;
    const double zoom = scene.view.zoom;
    const RECT box =
        geo_orient_rect(scene.view, {cut(area->x / zoom), cut(area->y / zoom), cut((area->x + area->width) / zoom),
                                     cut((area->y + area->height) / zoom)});
    const POINT first = {box.left, box.top}, last = {box.right, box.bottom};
    if (is_near(point, first, reach_px))
        return Handle{Handle::work_area_corner, -1, first, last, -1, -1};
    if (is_near(point, last, reach_px))
        return Handle{Handle::work_area_corner, -1, last, first, 1, 1};
    return std::nullopt;
}

std::optional<Handle> canvas_find_handle(const Scene& scene, std::span<const int> selection, bool scale_tool,
                                         POINT point)
{
    constexpr int reach_px = 3;
    if (selection.empty())
        return find_work_area_corner(scene, point);
    for (const Handle& handle : geo_get_handles(scene, selection, scale_tool)) {
        const bool has_edges = handle.role == Handle::box_side && handle.element >= 0 &&
                               has_whole_edges(scene.document.elements()[handle.element]);
        if (!has_edges && is_near(point, handle.at, reach_px))
            return handle;
        if (!has_edges)
            continue;
        const Sides sides = edge_at(geo_get_element_view_box(scene, scene.document.elements()[handle.element]), point);
        if ((sides.x != 0 || sides.y != 0) && sides.x == handle.side_x && sides.y == handle.side_y)
            return handle;
    }
    return std::nullopt;
}

static const char* side_cursor(int side_x, int side_y)
{
    if (side_x == 0)
        return IDC_SIZENS;
    if (side_y == 0)
        return IDC_SIZEWE;
    return side_x == side_y ? IDC_SIZENWSE : IDC_SIZENESW;
}

const char* canvas_handle_cursor(const Handle& handle)
{
    switch (handle.role) {
    case Handle::middle:
        return IDC_SIZEALL;
    case Handle::line_end:
    case Handle::text_box_corner:
    case Handle::polygon_point:
    case Handle::lower_curve_point:
        return IDC_CROSS;
    case Handle::turned_font_size:
        return (handle.at.x < handle.fixed.x) == (handle.at.y < handle.fixed.y) ? IDC_SIZENWSE : IDC_SIZENESW;
    case Handle::box_side:
        return side_cursor(handle.side_x, handle.side_y);
    default:
        return IDC_SIZENWSE;
    }
}
