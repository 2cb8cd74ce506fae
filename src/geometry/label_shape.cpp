#include "geometry/label_shape.h"

#include <algorithm>
#include <optional>

#include "formats/product.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/widest_appearance.h"
#include "support/measure.h"

static int mm_to_px(double mm, const View& view) { return rounded(mm_to_units(mm) / view.zoom); }

RECT geo_get_ring(const View& view, int radius)
{
    const int x = view.shown_width_px() / 2, y = view.shown_height_px() / 2;
    return {x - radius, y - radius, x + radius, y + radius};
}

RECT geo_get_hole(const Scene& scene)
{
    const Document& document = scene.document;
    const double diameter = document.current_part < 0 ? document.format.inner_diameter : 0;
    return geo_get_ring(scene.view, mm_to_px(diameter / 2, scene.view));
}

int geo_get_circle_at_edge(const Document& document, ElementRecord text)
{
    constexpr int gap = 5, smallest = 2;
    text.arc_amount = 0;
    const int letters = geo_get_element_size({document, geo_unit_view(document)}, text).cy;
    const double diameter = std::min(document.format.label_width, document.format.label_height);
    return std::max(cut(mm_to_units(diameter) / 2) - letters - gap, smallest);
}

UniqueRegion geo_get_label_shape(const Scene& scene)
{
    const View& view = scene.view;
    const int width = view.shown_width_px(), height = view.shown_height_px();
    if (view.is_round())
        return UniqueRegion(CreateEllipticRgn(0, 0, width, height));
    if (!fmt_product(scene.document.format.code).is_cut_to_shape)
        return nullptr;
    if (view.shape_code == shape_round_in_square) {
        const RECT circle = geo_get_ring(view, std::max(width, height) / 2);
        return UniqueRegion(CreateEllipticRgn(circle.left, circle.top, circle.right + 1, circle.bottom + 1));
    }
    if (view.shape_code == shape_rounded_card) {
        const int corner = rounded(111 / view.zoom);
        return UniqueRegion(CreateRoundRectRgn(0, 0, width + 1, height + 1, corner, corner));
    }
    return nullptr;
}

std::vector<POINT> geo_get_die_cut_outline(const Scene& scene)
{
    const SheetFormat& format = scene.document.format;
    const double beside = format.surface_margin_x / 2, above = format.surface_margin_y / 2;
    const auto px = [&](double mm) { return mm_to_px(mm, scene.view); };
    std::vector<POINT> points;
    for (const PointMm& point : fmt_product(format.code).outline)
        points.push_back(geo_orient_point(scene.view, {px(beside + point.x), px(above + point.y)}));
    return points;
}

UniqueRegion geo_get_region_within(const std::vector<POINT>& outline)
{
    return UniqueRegion(CreatePolygonRgn(outline.data(), static_cast<int>(outline.size()), WINDING));
}

// ---- New elements

// What an enlarged work surface shows beyond the label on each side, as it is seen
static SIZE beyond_label(const Document& document, const View& units)
{
    if (document.current_part >= 0)
        return {};
    const auto side = [](double margins_mm) { return cut(mm_to_units(margins_mm) / 2 + 0.01); };
    const SIZE beyond = {side(document.format.surface_margin_x), side(document.format.surface_margin_y)};
    return units.is_upright() ? beyond : SIZE{beyond.cy, beyond.cx};
}

RECT geo_get_room_for_new(const Document& document, const View& units)
{
    RECT room = geo_get_room(document, units);
    const SIZE beyond = document.work_area() ? SIZE{} : beyond_label(document, units);
    InflateRect(&room, -beyond.cx, -beyond.cy);
    return room;
}

SIZE geo_get_room_along(const Document& document, int angle)
{
    const RECT room = geo_get_room_for_new(document, geo_unit_view(document));
    return angle % 180 == 0 ? SIZE{width_of(room), height_of(room)} : SIZE{height_of(room), width_of(room)};
}

// The label without what lies beyond its edge; none for rectangles
static UniqueRegion label_itself(const Scene& units)
{
    const std::vector<POINT> outline = geo_get_die_cut_outline(units);
    if (!outline.empty())
        return geo_get_region_within(outline);
    const SIZE beyond = beyond_label(units.document, units.view);
    View label = units.view;
    label.orientation = 0;
    label.label_width_px = units.view.shown_width_px() - 2 * beyond.cx;
    label.label_height_px = units.view.shown_height_px() - 2 * beyond.cy;
    UniqueRegion shape = geo_get_label_shape({units.document, label});
    if (shape)
        OffsetRgn(shape.get(), beyond.cx, beyond.cy);
    return shape;
}

UniqueRegion geo_get_region_of_label(const Scene& units)
{
    if (UniqueRegion shape = label_itself(units))
        return shape;
    RECT label = {0, 0, units.view.shown_width_px(), units.view.shown_height_px()};
    const SIZE beyond = beyond_label(units.document, units.view);
    if (beyond.cx == 0 && beyond.cy == 0)
        return nullptr;
    InflateRect(&label, -beyond.cx, -beyond.cy);
    return UniqueRegion(CreateRectRgnIndirect(&label));
}

static bool lies_in(const RECT& box, const UniqueRegion& region)
{
    const UniqueRegion outside(CreateRectRgnIndirect(&box));
    return CombineRgn(outside.get(), outside.get(), region.get(), RGN_DIFF) == NULLREGION;
}

static RECT common_box(const Scene& units, std::span<const ElementRecord> elements)
{
    std::optional<RECT> all;
    for (const ElementRecord& element : elements) {
        const RECT box = geo_get_exact_box(units, geo_get_widest_appearance(units.document, element));
        all = all ? geo_unite(*all, box) : box;
    }
    return all.value_or(RECT());
}

// As little of a way as brings the box into the region
static std::optional<POINT> shortest_way(const RECT& box, POINT whole, const UniqueRegion& region)
{
    const int steps = std::max<int>({1, std::abs(whole.x), std::abs(whole.y)});
    for (int step = 0; step <= steps; ++step) {
        const POINT way = {MulDiv(whole.x, step, steps), MulDiv(whole.y, step, steps)};
        RECT moved = box;
        OffsetRect(&moved, way.x, way.y);
        if (lies_in(moved, region))
            return way;
    }
    return std::nullopt;
}

void geo_leave_cut_corner(const Scene& scene, std::span<ElementRecord> elements)
{
    const Document& document = scene.document;
    const View view = geo_unit_view(document, scene.view.orientation);
    const Scene units = {document, view};
    const UniqueRegion label = label_itself(units);
    if (!label)
        return;
    const RECT hole = geo_get_hole(units);
    const UniqueRegion beside_hole(CreateEllipticRgnIndirect(&hole));
    CombineRgn(beside_hole.get(), label.get(), beside_hole.get(), RGN_DIFF);

    const RECT box = common_box(units, elements), room = geo_get_room_for_new(document, view);
    const POINT to_middle = {(room.left + room.right - box.left - box.right) / 2,
                             (room.top + room.bottom - box.top - box.bottom) / 2};
    auto way = shortest_way(box, to_middle, beside_hole);
    if (!way)
        way = shortest_way(box, to_middle, label);
    const POINT on_label = geo_label_direction(view, way.value_or(to_middle));
    for (ElementRecord& element : elements)
        geo_move_element(element, on_label.x, on_label.y);
}
