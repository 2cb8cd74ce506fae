#include "render/selection_marks.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "barcode/special_fields.h"
#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/selection_box.h"
#include "picture/shapes.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/arc_text.h"

constexpr COLORREF black = RGB(0, 0, 0), light_grey = RGB(192, 192, 192), cyan = RGB(0, 255, 255);
constexpr COLORREF green = RGB(0, 255, 0), magenta = RGB(255, 0, 255), blue = RGB(0, 0, 255), red = RGB(255, 0, 0);

static POINT middle_of(POINT a, POINT b) { return {(a.x + b.x) / 2, (a.y + b.y) / 2}; }

// ...of the selection: each with the box round its selected members
static std::map<int, RECT> group_boxes(const Scene& scene, std::span<const int> selection)
{
    std::map<int, RECT> groups;
    for (const int index : selection) {
        const ElementRecord& element = scene.document.elements()[index];
        if (!element.has_state(state_grouped))
            continue;
        RECT box = geo_get_element_screen_box(scene, element);
        InflateRect(&box, 1, 1);
        RECT& group = groups.try_emplace(element.group_number, box).first->second;
        group = geo_unite(group, box);
    }
    return groups;
}

// Collects the handles of one element.
struct HandleList {
    std::vector<Handle>& handles;
    int element;

    void add(Handle::Role role, POINT at, POINT fixed = {}, int point = -1)
    {
        handles.push_back({role, element, at, fixed, 0, 0, point});
    }
    void add_side(const RECT& box, int side_x, int side_y)
    {
        const auto place = [](int side, LONG first, LONG last) {
            return side < 0 ? first : side > 0 ? last : (first + last) / 2;
        };
        handles.push_back({Handle::box_side,
                           element,
                           {place(side_x, box.left, box.right), place(side_y, box.top, box.bottom)},
                           {place(-side_x, box.left, box.right), place(-side_y, box.top, box.bottom)},
                           side_x,
                           side_y});
    }
    void add_all_sides(const RECT& box)
    {
        for (const int side_y : {-1, 0, 1})
            for (const int side_x : {-1, 0, 1})
                if (side_x != 0 || side_y != 0)
                    add_side(box, side_x, side_y);
    }
};

static void add_arc_handle(HandleList list, const Scene& scene, const ElementRecord& element)
{
    const ArcSize arc = geo_get_arc_size(scene, element);
    const int reach = arc.radius + arc.height;
    const double first_letter = element.angle + text_arc_first_letter(element, geo_get_arc_place(scene, element));
    const double angle = (180 - first_letter - scene.view.orientation) * std::numbers::pi / 180;
    const POINT centre = geo_get_arc_centre(scene, element);
    list.add(Handle::arc_end,
             {centre.x + std::lround(reach * std::cos(angle)), centre.y - std::lround(reach * std::sin(angle))},
             centre);
}

// A turned one is only scaled as a whole.
static void add_barcode_handles(HandleList list, const RECT& box, bool is_turned)
{
    if (!is_turned)
        list.add_side(box, 0, -1);
    list.add_side(box, 1, 1);
}

static void add_text_handles(HandleList list, const Scene& scene, const ElementRecord& element, bool is_turned)
{
    if (element.kind == ElementKind::db_field) {
        const std::string field = scene.document.database.field_name(element.db_table);
        if (dbs_is_picture_field(field))
            return list.add_all_sides(geo_get_element_view_box(scene, element));
        if (dbs_barcode_of_field(field)) {
            if (element.box_height > 0)
                add_barcode_handles(list, geo_get_element_view_box(scene, element), is_turned);
            return;
        }
    }
    const auto corners = geo_get_text_outline(scene, element);
    list.add(is_turned ? Handle::turned_font_size : Handle::font_size, corners[3], corners[0]);
}

static void add_line_handles(HandleList list, const Scene& scene, const ElementRecord& element)
{
    const auto ends = geo_get_line_ends(scene, element);
    if (!is_square_form(ShapeCode::of(element).form))
        list.add(Handle::line_end, ends[0], ends[1], 0);
    list.add(Handle::line_end, ends[1], ends[0], 1);
    const bool is_thin = std::abs(ends[0].x - ends[1].x) < 5 || std::abs(ends[0].y - ends[1].y) < 5;
    if (is_thin)
        list.add(Handle::middle, middle_of(ends[0], ends[1]));
}

static void add_polygon_handles(HandleList list, const Scene& scene, const ElementRecord& element)
{
    if (element.has_style(style_mirrored) || !element.points)
        return;
    const RECT box = geo_get_element_view_box(scene, element);
    list.add_side(box, 1, 1);
    if (element.has_style(style_no_point_handles))
        return;
    const std::vector<POINT> points = geo_get_polygon_points(scene, element);
    for (size_t i = 0; i < points.size(); ++i)
        list.add(Handle::polygon_point, points[i], {box.right, box.bottom}, static_cast<int>(i));
}

static void add_curve_handles(HandleList list, const Scene& scene, const ElementRecord& element)
{
    const RECT box = geo_get_element_view_box(scene, element);
    list.add_side(box, 1, 1);
    list.add_side(box, 1, 0);
    list.add_side(box, 0, 1);
    if (element.shape_preset() != 0 || element.has_style(style_mirrored))
        return;  // of the given forms only the size changes
    const auto add_points = [&](const PointList& curve, Handle::Role role) {
        for (size_t i = 0; curve && i < curve->size(); ++i) {
            const LabelPoint point = (*curve)[i];
            const double zoom = scene.view.zoom;
            list.add(role, {box.left + cut(point.x / zoom), box.top + cut(point.y / zoom)}, {box.right, box.bottom},
                     static_cast<int>(i));
        }
    };
    add_points(element.points, Handle::polygon_point);
    add_points(element.points2, Handle::lower_curve_point);
}

static void add_element_handles(HandleList list, const Scene& scene, const ElementRecord& element)
{
    const bool is_turned = geo_add_orientation(scene.view, element.angle) % 360 != 0;
    const RECT box = geo_get_element_view_box(scene, element);
    if (element.is_arc_text())
        return add_arc_handle(list, scene, element);
    switch (element.kind) {
    case ElementKind::barcode:
        return add_barcode_handles(list, box, is_turned);
    case ElementKind::running_number:
        if (element.is_barcode())
            return add_barcode_handles(list, box, is_turned);
        [[fallthrough]];
    case ElementKind::text:
    case ElementKind::db_field:
    case ElementKind::register_series:
    case ElementKind::year:
    case ElementKind::month_series:
        return add_text_handles(list, scene, element, is_turned);
    case ElementKind::text_box: {
        const auto corners = geo_get_text_outline(scene, element);
        list.add(Handle::text_box_corner, corners[0], corners[3], 0);
        return list.add(Handle::text_box_corner, corners[3], corners[0], 1);
    }
    case ElementKind::old_picture:
    case ElementKind::symbol:
    case ElementKind::db_picture:
    case ElementKind::picture:
        return list.add_all_sides(box);
    case ElementKind::shape:
        return add_line_handles(list, scene, element);
    case ElementKind::edit_box:
    case ElementKind::db_edit_box:
        if (!is_turned)
            list.add_side(box, 1, 0);
        if (!is_turned && geo_holds_record_picture(element))
            list.add_side(box, 0, 1), list.add_side(box, 1, 1);
        return;
    case ElementKind::cut_picture:
        if (!is_turned)
            list.add_all_sides(box);
        return;
    case ElementKind::polygon:
    case ElementKind::polygon_picture:
        if (!is_turned)
            add_polygon_handles(list, scene, element);
        return;
    case ElementKind::text_shape:
        if (!is_turned)
            add_curve_handles(list, scene, element);
        return;
    case ElementKind::pdf417:  // its modules keep their size
    case ElementKind::memo:
        return;
    }
}

static RECT selection_view_box(const Scene& scene, std::span<const int> selection)
{
    Selection indices(selection.begin(), selection.end());
    return geo_orient_rect(scene.view, geo_update_selection_box(scene, indices));
}

std::vector<Handle> geo_get_handles(const Scene& scene, std::span<const int> selection, bool scale_tool)
{
    if (selection.empty())
        return {};
    if (scale_tool) {
        const RECT box = selection_view_box(scene, selection);
        return {{Handle::scaled_selection_corner, -1, {box.right, box.bottom}, {box.left, box.top}, 1, 1}};
    }
    std::vector<Handle> handles;
    for (const auto& [group, box] : group_boxes(scene, selection))
        handles.push_back({Handle::group_corner, group, {box.right, box.bottom}, {box.left, box.top}, 1, 1});
    for (const int index : selection) {
        const ElementRecord& element = scene.document.elements()[index];
        if (!element.has_state(state_grouped | state_locked | state_background))
            add_element_handles({handles, index}, scene, element);
    }
    return handles;
}

static void draw_frame(HDC dc, RECT box, COLORREF color)
{
    const UniquePen pen(CreatePen(PS_SOLID, 1, color));
    const Selected selected(dc, pen.get()), no_brush(dc, GetStockObject(NULL_BRUSH));
    Rectangle(dc, box.left, box.top, box.right, box.bottom);
}

static void draw_element_frame(HDC dc, const Scene& scene, const ElementRecord& element)
{
    RECT box = geo_get_element_screen_box(scene, element);
    const bool has_outline = (element.is_text() && element.arc_amount == 0) || element.is_edit_box();
    if (has_outline && geo_add_orientation(scene.view, element.angle) % 90 != 0) {
        const auto corners = geo_get_text_outline(scene, element);
        const POINT outline[] = {corners[0], corners[1], corners[3], corners[2], corners[0]};
        const Selected pen(dc, GetStockObject(BLACK_PEN));
        Polyline(dc, outline, 5);
    }
    draw_frame(dc, box, element.has_state(state_not_printed) ? light_grey : black);

    // Cyan frames tell series and database fields, and texts whose size is kept
    if (element.is_text() && element.size_kept) {
        InflateRect(&box, 1, 1);
        draw_frame(dc, box, cyan);
        InflateRect(&box, -1, -1);
    }
    if (ser_is_spread(element) || element.kind == ElementKind::db_field) {
        InflateRect(&box, -1, -1);
        draw_frame(dc, box, cyan);
    }
}

static COLORREF handle_color(const Handle& handle)
{
    switch (handle.role) {
    case Handle::box_side:
        return handle.side_x != 0 && handle.side_y != 0 ? green : magenta;
    case Handle::font_size:
    case Handle::middle:
        return green;
    case Handle::lower_curve_point:
        return red;
    default:
        return blue;
    }
}

static void draw_handle(HDC dc, const Handle& handle)
{
    const bool is_large = handle.role == Handle::font_size || handle.role == Handle::arc_end ||
                          handle.role == Handle::group_corner || handle.role == Handle::scaled_selection_corner;
    const int reach = is_large ? 3 : 2;
    const RECT box = {handle.at.x - reach, handle.at.y - reach, handle.at.x + reach, handle.at.y + reach};
    fill_area(dc, box, handle_color(handle));
    if (handle.role != Handle::arc_end)
        return;
    const UniquePen pen(CreatePen(PS_SOLID, 1, blue));
    const Selected selected(dc, pen.get());
    MoveToEx(dc, handle.fixed.x, handle.fixed.y, nullptr);
    LineTo(dc, handle.at.x, handle.at.y);
}

void draw_selection_marks(HDC dc, const Scene& scene, std::span<const int> selection, bool scale_tool)
{
    if (scale_tool && !selection.empty())
        draw_frame(dc, selection_view_box(scene, selection), black);
    for (const auto& [group, box] : group_boxes(scene, selection))
        draw_frame(dc, box, black);
    for (const int index : selection) {
        const ElementRecord& element = scene.document.elements()[index];
        if (!element.has_state(state_grouped))
            draw_element_frame(dc, scene, element);
    }
    for (const Handle& handle : geo_get_handles(scene, selection, scale_tool))
        if (handle.role != Handle::turned_font_size)
            draw_handle(dc, handle);
}
