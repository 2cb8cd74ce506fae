#include "geometry/selection.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/run_together.h"
#include "picture/shapes.h"
#include "support/gdi.h"
#include "support/measure.h"

bool (*g_shows_element_at)(const Scene&, const ElementRecord&, POINT);

static bool contains(const Selection& selection, int element)
{
    return std::ranges::find(selection, element) != selection.end();
}

bool geo_belong_together(const Elements& elements, int element, int other)
{
    const ElementRecord& one = elements[element];
    const bool are_partners = one.kind == ElementKind::db_field && one.pair_index != 0 && one.partner == other;
    return element == other || are_partners || geo_share_group(one, elements[other]);
}

static void add_followers(const Elements& elements, Selection& selection, int element)
{
    for (int other = 0; other < static_cast<int>(elements.size()); ++other)
        if (geo_belong_together(elements, element, other) && !contains(selection, other))
            selection.push_back(other);
}

static std::vector<POINT> drawn_line(const Scene& scene, const ElementRecord& element, int form)
{
    if (element.kind == ElementKind::polygon)
        return geo_get_polygon_points(scene, element);
    if (form == form_line) {
        const auto ends = geo_get_line_ends(scene, element);
        return {ends[0], ends[1]};
    }
    const RECT box = geo_get_shape_box(scene, element, is_square_form(form));
    if (form != form_ellipse && form != form_circle)
        return {{box.left, box.top},
                {box.right, box.top},
                {box.right, box.bottom},
                {box.left, box.bottom},
                {box.left, box.top}};
    std::vector<POINT> ellipse;
    constexpr int steps = 32;
    for (int i = 0; i <= steps; ++i) {
        const double turn = i * 2 * std::numbers::pi / steps;
        ellipse.push_back({std::lround((box.left + box.right + width_of(box) * std::cos(turn)) / 2),
                           std::lround((box.top + box.bottom + height_of(box) * std::sin(turn)) / 2)});
    }
    return ellipse;
}

static double distance_to_line(POINT point, POINT start, POINT end)
{
    const double x = end.x - start.x, y = end.y - start.y, length = std::hypot(x, y);
    const double along = length == 0 ? 0 : ((point.x - start.x) * x + (point.y - start.y) * y) / (length * length);
    const double nearest = std::clamp(along, 0.0, 1.0);
    return std::hypot(start.x + nearest * x - point.x, start.y + nearest * y - point.y);
}

// What is not filled is there only along its line: one can click on what a frame surrounds.
static bool is_line_at(const Scene& scene, const ElementRecord& element, int form, POINT point)
{
    const double reach_px = std::max(3.0, element.pen_width() / scene.view.zoom / 2 + 1);
    const std::vector<POINT> line = drawn_line(scene, element, form);
    for (size_t i = 1; i < line.size(); ++i)
        if (distance_to_line(point, line[i - 1], line[i]) <= reach_px)
            return true;
    return false;
}

// One can click on what lies within the bow of an arc text, and beside its letters.
static bool is_in_bow(const Scene& scene, const ElementRecord& text, POINT point)
{
    const std::vector<POINT> outline = geo_get_arc_outline(scene, text);
    const UniqueRegion bow(CreatePolygonRgn(outline.data(), static_cast<int>(outline.size()), WINDING));
    const RECT around = {point.x - 1, point.y - 1, point.x + 2, point.y + 2};
    return RectInRegion(bow.get(), &around);
}

static bool is_seen_at(const Scene& scene, const ElementRecord& element, POINT point)
{
    return !g_shows_element_at || g_shows_element_at(scene, element, point);
}

// More than small letters have, so that these are as easily clicked as ever
static bool is_in_wide_white(const Scene& scene, const ElementRecord& text, POINT point)
{
    constexpr double part_of_text_mm = 2;
    const double white_px = (geo_white_beyond_letters(text) - mm_to_units(part_of_text_mm)) / scene.view.zoom;
    const auto [start, end, below, end_below] = geo_get_text_outline(scene, text);
    return distance_to_line(point, start, end) < white_px || distance_to_line(point, below, end_below) < white_px;
}

bool geo_is_element_at(const Scene& scene, const ElementRecord& element, POINT point)
{
    constexpr int thin_px = 3, reach_px = 2;
    if (const ShapeCode code = ShapeCode::of(element); element.is_drawn() && code.fill == fill_none)
        return is_line_at(scene, element, code.form, point);
    if (element.is_arc_text())
        return is_in_bow(scene, element, point);
    RECT box = geo_get_element_screen_box(scene, element);
    InflateRect(&box, width_of(box) <= thin_px ? reach_px : 0, height_of(box) <= thin_px ? reach_px : 0);
    if (point.x <= box.left || point.x >= box.right || point.y <= box.top || point.y >= box.bottom)
        return false;
    return !element.is_text() || !is_in_wide_white(scene, element, point) || is_seen_at(scene, element, point);
}

bool geo_can_be_selected(const ElementRecord& element)
{
    return element.kind != ElementKind::memo && !element.has_state(state_locked | state_background);
}

std::optional<int> geo_find_element_at(const Scene& scene, POINT point, bool (*is_meant)(const ElementRecord&))
{
    const Elements& elements = scene.document.elements();
    std::optional<int> holed;  // the topmost picture there, when nothing lies below its holes
    for (int i = static_cast<int>(elements.size()) - 1; i >= 0; --i) {
        if (!is_meant(elements[i]) || !geo_is_element_at(scene, elements[i], point))
            continue;
        if (!elements[i].has_picture() || is_seen_at(scene, elements[i], point))
            return i;
        holed = holed.value_or(i);
    }
    return holed;
}

bool geo_select_at_point(const Scene& scene, Selection& selection, POINT point)
{
    const auto hit = geo_find_element_at(scene, point);
    if (!hit || contains(selection, *hit))
        return false;
    selection.push_back(*hit);
    add_followers(scene.document.elements(), selection, *hit);
    return true;
}

void geo_toggle_selection_at_point(const Scene& scene, Selection& selection, POINT point)
{
    if (geo_select_at_point(scene, selection, point))
        return;
    const Elements& elements = scene.document.elements();
    int topmost = -1;  // of those selected: locked ones can leave it, too
    for (const int element : selection)
        if (element > topmost && geo_is_element_at(scene, elements[element], point))
            topmost = element;
    if (topmost >= 0)
        geo_unselect_element(elements, selection, topmost);
}

void geo_unselect_element(const Elements& elements, Selection& selection, int element)
{
    std::erase_if(selection, [&](int other) { return geo_belong_together(elements, element, other); });
}

void geo_extend_selection_to_groups(const Elements& elements, Selection& selection)
{
    const Selection before = selection;
    for (const int element : before)
        add_followers(elements, selection, element);
}
