#include "geometry/element_box.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "picture/shapes.h"
#include "support/measure.h"
#include "text/arc_text.h"

bool geo_turns_about_start(const ElementRecord& element) { return element.is_text() || element.is_edit_box(); }

std::array<POINT, 4> geo_get_turned_corners(POINT start, SIZE size, int angle)
{
    const double turn = angle * std::numbers::pi / 180, cosine = std::cos(turn), sine = std::sin(turn);
    const POINT end = {start.x + cut(size.cx * cosine), start.y - cut(size.cx * sine)};
    const POINT below = {start.x + cut(size.cy * sine), start.y + cut(size.cy * cosine)};
    return {start, end, below, {end.x + below.x - start.x, end.y + below.y - start.y}};
}

RECT geo_get_bounds(std::span<const POINT> points)
{
    const auto [left, right] = std::ranges::minmax(points, {}, &POINT::x);
    const auto [top, bottom] = std::ranges::minmax(points, {}, &POINT::y);
    return {left.x, top.y, right.x, bottom.y};
}

RECT geo_unite(const RECT& a, const RECT& b)
{
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}

static POINT to_px(const View& view, LabelPoint point)  // the nearest, also beyond the label's left and top
{
    return {std::lround(point.x / view.zoom), std::lround(point.y / view.zoom)};
}

static std::array<POINT, 4> text_corners(const Scene& scene, const ElementRecord& element)
{
    SIZE size = geo_get_element_size(scene, element);
    size.cx += element.is_edit_box() ? 0 : 2, size.cy += 2;  // beyond the last letter
    return geo_get_turned_corners(to_px(scene.view, {element.left, element.top}), size, element.angle);
}

// Its dialog marks an arc text that only takes the upper or lower half of its circle by 1; each quarter turn of the
// label adds 1. Turned by the mouse it takes another part.
static std::optional<int> start_of_half_circle(const ElementRecord& text)
{
    if (text.kind != ElementKind::text || text.is_circle_part() || text.half_circle() == 0)
        return std::nullopt;
    const int start = (text.half_circle() - 1) * 90 % 360,
              middle = start + (text.has_style(style_arc_other_side) ? 270 : 90);
    const bool is_in_the_middle = std::abs(std::remainder(text_arc_middle(text) - middle, 360)) <= 1;
    return text.angle == start || is_in_the_middle ? std::optional(start) : std::nullopt;
}

// The circle of an arc text on the unturned label, or the half of it that carries the text
static RECT box_of_circle(const Scene& scene, const ElementRecord& element)
{
    const int width = geo_get_element_size(scene, element).cx;
    const POINT start = to_px(scene.view, {element.left, element.top});  // beside the centre
    const RECT circle = {start.x, start.y - width / 2, start.x + width, start.y + width / 2};
    const auto start_of_half = start_of_half_circle(element);
    if (!start_of_half)
        return circle;
    const int clockwise = element.has_style(style_mirrored) ? 360 - *start_of_half : *start_of_half;
    View turned;
    turned.orientation = (clockwise + (element.has_style(style_arc_other_side) ? 180 : 0)) % 360;
    turned.label_width_px = turned.label_height_px = width;
    RECT half = geo_orient_rect(turned, {0, 0, width, width / 2});
    OffsetRect(&half, circle.left, circle.top);
    return half;
}

POINT geo_get_arc_centre(const Scene& scene, const ElementRecord& text)
{
    const ArcSize arc = geo_get_arc_size(scene, text);
    const POINT start = to_px(scene.view, {text.left, text.top});
    return geo_orient_point(scene.view, {start.x + arc.radius + arc.height, start.y});
}

ArcPlace geo_get_arc_place(const Scene& scene, const ElementRecord& text)
{
    const ArcSize size = geo_get_arc_size(scene, text);
    return {geo_get_arc_centre(scene, text),
            size.radius,
            size.height,
            (text.angle + scene.view.orientation) % 360,
            text.has_style(style_arc_other_side),
            1 / dots_per_unit / scene.view.zoom};
}

std::vector<POINT> geo_get_arc_outline(const Scene& scene, const ElementRecord& text)
{
    const ArcPlace place = geo_get_arc_place(scene, text);
    if (place.radius < 1)
        return {};
    std::vector<POINT> outline = text_arc_outline(text, place);
    if (!text.has_style(style_mirrored))
        return outline;
    const auto across = scene.view.is_upright() ? &POINT::x : &POINT::y;
    for (POINT& point : outline)
        point.*across = 2 * place.centre.*across - point.*across;
    return outline;
}

static bool has_larger_circle_than_label(const Document& document, const ElementRecord& text)
{
    const View units = geo_unit_view(document);
    const ArcSize arc = geo_get_arc_size({document, units}, text);
    return 2 * (arc.radius + arc.height) > std::min(units.label_width_px, units.label_height_px);
}

static RECT box_of_letters(const Scene& scene, const ElementRecord& text)  // on the unturned label
{
    View unturned = scene.view;
    unturned.orientation = 0;
    const auto letters = geo_get_arc_outline({scene.document, unturned}, text);
    return letters.empty() ? box_of_circle(scene, text) : geo_get_bounds(letters);
}

// Where the box of a picture, barcode, polygon or text shape begins on the unturned label. Database pictures stand in
// the place of a text and turn, like it, about the corner where it starts.
static LabelPoint label_corner(const ElementRecord& element, SIZE size)
{
    LabelPoint corner = {element.left, element.top};
    if (element.kind != ElementKind::db_picture)
        return corner;
    if (element.angle == 90 || element.angle == 180)
        corner.y -= size.cy;
    if (element.angle == 180 || element.angle == 270)
        corner.x -= size.cx;
    return corner;
}

RECT geo_get_element_box(const Scene& scene, const ElementRecord& element)
{
    const double zoom = scene.view.zoom;
    if (element.is_arc_text())
        return element.is_circle_part() ? box_of_circle(scene, element) : box_of_letters(scene, element);
    if (geo_turns_about_start(element))
        return geo_get_bounds(text_corners(scene, element));
    if (element.kind == ElementKind::shape) {
        const LabelPoint first = element.first_end(), second = element.second_end();
        return {cut(std::min(first.x, second.x) / zoom), cut(std::min(first.y, second.y) / zoom),
                cut(std::max(first.x, second.x) / zoom), cut(std::max(first.y, second.y) / zoom)};
    }
    const SIZE size = geo_get_label_size(element);
    const LabelPoint corner = label_corner(element, size);
    const int left = cut(corner.x / zoom), top = cut(corner.y / zoom);
    return {left, top, left + cut(size.cx / zoom), top + cut(size.cy / zoom)};
}

RECT geo_get_element_view_box(const Scene& scene, const ElementRecord& element)
{
    return geo_orient_rect(scene.view, geo_get_element_box(scene, element));
}

RECT geo_get_element_screen_box(const Scene& scene, const ElementRecord& element)
{
    RECT box = geo_get_element_view_box(scene, element);
    InflateRect(&box, box.left == box.right ? 3 : 0, box.top == box.bottom ? 3 : 0);
    return box;
}

RECT geo_get_exact_box(const Scene& scene, const ElementRecord& element)
{
    if (!geo_turns_about_start(element) || element.arc_amount != 0)
        return geo_get_element_view_box(scene, element);
    return geo_get_bounds(geo_get_turned_corners(geo_get_text_outline(scene, element)[0],
                                                 geo_get_element_size(scene, element),
                                                 geo_add_orientation(scene.view, element.angle)));
}

RECT geo_get_box_on_circle(const Scene& scene, const ElementRecord& element)
{
    const bool has_circle = element.is_arc_text() && !has_larger_circle_than_label(scene.document, element);
    return has_circle ? geo_orient_rect(scene.view, box_of_circle(scene, element)) : geo_get_exact_box(scene, element);
}

std::array<POINT, 4> geo_get_text_outline(const Scene& scene, const ElementRecord& element)
{
    std::array<POINT, 4> corners = text_corners(scene, element);
    for (POINT& corner : corners)
        corner = geo_orient_point(scene.view, corner);
    return corners;
}

std::array<POINT, 4> geo_get_edit_frame(const Scene& scene, const ElementRecord& element)
{
    const View& view = scene.view;
    const int angle = geo_add_orientation(view, element.angle), caption = geo_get_caption_size(scene, element).cx;
    const POINT start = geo_get_turned_corners(geo_get_text_outline(scene, element)[0], {caption, 0}, angle)[1];
    return geo_get_turned_corners(start, {cut(element.box_width / view.zoom), cut(element.box_height / view.zoom)},
                                  angle);
}

POINT geo_get_edit_text_start(const Scene& scene, const ElementRecord& element)
{
    const POINT start = geo_get_edit_frame(scene, element)[0];
    if (!element.has_state(state_centred))
        return start;
    const int free_width = cut(element.box_width / scene.view.zoom) - geo_measure_char_advances(scene, element);
    return geo_get_turned_corners(start, {free_width / 2, 0}, geo_add_orientation(scene.view, element.angle))[1];
}

// Points of lines are pixels, not edges between them: the last column of the label is its width less 1
static POINT orient_pixel(View view, POINT pixel)
{
    --view.label_width_px, --view.label_height_px;
    return geo_orient_point(view, pixel);
}

std::array<POINT, 2> geo_get_line_ends(const Scene& scene, const ElementRecord& element)
{
    return {orient_pixel(scene.view, to_px(scene.view, element.first_end())),
            orient_pixel(scene.view, to_px(scene.view, element.second_end()))};
}

LabelPoint geo_get_line_end_at(const View& view, POINT pixel)
{
    View inner = view;
    --inner.label_width_px, --inner.label_height_px;
    const POINT end = geo_label_point(inner, pixel);
    return {rounded(end.x * view.zoom), rounded(end.y * view.zoom)};
}

RECT geo_get_shape_box(const Scene& scene, const ElementRecord& element, bool is_square)
{
    const LabelPoint a = element.first_end(), b = element.second_end();
    const LabelPoint first = {std::min(a.x, b.x), std::min(a.y, b.y)};
    LabelPoint last = {std::max(a.x, b.x), std::max(a.y, b.y)};
    if (is_square) {
        const int side = std::min(last.x - first.x, last.y - first.y);
        last = {first.x + side, first.y + side};
    }
    const POINT corner = to_px(scene.view, first), end = to_px(scene.view, last);
    return geo_orient_rect(scene.view, {corner.x, corner.y, end.x + 1, end.y + 1});
}

RECT geo_get_uncut_picture_box(const Scene& scene, const ElementRecord& element)
{
    const double zoom = scene.view.zoom;
    const LabelPoint corner = element.uncut_corner();
    const int left = cut(corner.x / zoom), top = cut(corner.y / zoom);
    return geo_orient_rect(scene.view, {left, top, left + cut(element.orig_width / dots_per_unit / zoom),
                                        top + cut(element.orig_height / dots_per_unit / zoom)});
}

std::vector<POINT> geo_get_polygon_points(const Scene& scene, const ElementRecord& element)
{
    if (!element.points)
        return {};
    std::vector<LabelPoint> placed = shape_turn_points(*element.points, element.angle);
    if (element.has_style(style_mirrored))
        placed = shape_mirror_points(std::move(placed));
    const double zoom = scene.view.zoom;
    std::vector<POINT> points;
    for (const LabelPoint point : placed)
        points.push_back(orient_pixel(scene.view, {cut((element.left + point.x) / zoom),  //
                                                   cut((element.top + point.y) / zoom)}));
    return points;
}
