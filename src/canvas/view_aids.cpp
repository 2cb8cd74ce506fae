#include "canvas/view_aids.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <utility>

#include "canvas/canvas_state.h"
#include "doc/help_lines.h"
#include "doc/spine_lines.h"
#include "geometry/bending.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "render/cut_letters.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/arc_text.h"

std::vector<double> view_grid_places(const HelpGrid& grid, GridMarks marks, int label_length)
{
    double first = grid.centred ? cut(std::fmod(label_length, grid.step) / 2) - 1 : 0;
    if (grid.centred && marks == GridMarks::points && first <= 0)
        first = grid.step;  // none on the label's edge
    std::vector<double> places;
    for (double place = first; place < label_length; place = first + grid.step * static_cast<double>(places.size()))
        places.push_back(place);
    return places;
}

static void draw_line(HDC dc, int x1, int y1, int x2, int y2)
{
    MoveToEx(dc, x1, y1, nullptr);
    LineTo(dc, x2, y2);
}

static std::vector<int> places_px(const View& view, const HelpGrid& grid, GridMarks marks, int length_px)
{
    std::vector<int> places;
    for (const double place : view_grid_places(grid, marks, cut(length_px * view.zoom)))
        places.push_back(rounded(place / view.zoom));
    return places;
}

void view_draw_aids(HDC dc, const Scene& scene)
{
    constexpr COLORREF blue = RGB(0, 0, 255), green = RGB(0, 255, 0);
    const View& view = scene.view;
    const int width = view.shown_width_px(), height = view.shown_height_px();
    if (g_canvas.grid.shown) {
        const UniquePen pen(CreatePen(PS_SOLID, 1, blue));
        const Selected selected(dc, pen.get());
        for (const int x : places_px(view, g_canvas.grid, GridMarks::lines, width))
            draw_line(dc, x, 0, x, height);
        for (const int y : places_px(view, g_canvas.grid, GridMarks::lines, height))
            draw_line(dc, 0, y, width, y);
    } else if (g_canvas.dots.shown) {
        const std::vector<int> rows = places_px(view, g_canvas.dots, GridMarks::points, height);
        for (const int x : places_px(view, g_canvas.dots, GridMarks::points, width))
            for (const int y : rows)
                SetPixel(dc, x, y, blue);
    }
    if (g_canvas.card_centre) {
        const UniquePen pen(CreatePen(PS_SOLID, 1, green));
        const Selected selected(dc, pen.get());
        draw_line(dc, width / 2, 0, width / 2, height);
        draw_line(dc, 0, height / 2, width, height / 2);
    }
}

// ---- Elements on lines

struct SeenLine {  // on the work area, label units; level or upright
    POINT first, last;
    bool is_level() const { return first.y == last.y; }
};

static LONG place_along(int align, LONG present, LONG size, LONG first, LONG last)
{
    if (align & at_line_start)
        return first;
    if (align & at_line_middle)
        return (first + last - size) / 2;
    return align & at_line_end ? last - size : present;
}

static void move_to(const Scene& scene, ElementRecord& element, const RECT& box, POINT corner)
{
    const POINT way = geo_label_direction(scene.view, {corner.x - box.left, corner.y - box.top});
    geo_move_element(element, way.x, way.y);
}

static void put_on_line(const Scene& scene, ElementRecord& element, const SeenLine& line)
{
    const RECT box = geo_get_box_on_circle(scene, element);
    const int align = element.help_line_align;
    const bool is_below = align & below_help_line;
    POINT corner;
    if (line.is_level()) {
        corner.x = element.has_state(state_centred)  // in the middle of the label, wherever the line ends
                       ? box.left
                       : place_along(align, box.left, width_of(box), line.first.x, line.last.x);
        corner.y = is_below ? line.first.y : line.first.y - 1 - height_of(box);
    } else {
        corner.x = is_below ? line.first.x - 1 - width_of(box) : line.first.x;
        corner.y = place_along(align, box.top, height_of(box), line.first.y, line.last.y);
    }
    move_to(scene, element, box, corner);
}

static SeenLine sorted(POINT a, POINT b)
{
    return {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
}

static std::optional<SeenLine> help_line_of(const Scene& scene, const ElementRecord& element)
{
    const std::vector<HelpLine>& lines = scene.document.help_lines;
    if (element.help_line < 0 || element.help_line >= static_cast<int>(lines.size()))
        return std::nullopt;
    const HelpLineEnds ends = help_line_ends(lines[element.help_line], scene.view);
    const SeenLine line = sorted(ends.first, ends.second);
    return line.is_level() ? std::optional(line) : std::nullopt;
}

static std::optional<SeenLine> spine_line_of(const Scene& scene, const ElementRecord& element)
{
    const Document& document = scene.document;
    const auto lines = doc_spine_lines(document);
    if (element.help_line < 0 || element.help_line >= static_cast<int>(lines.size()))
        return std::nullopt;
    const SpineLine& line = lines[element.help_line];
    const SheetFormat& format = document.format;
    const auto shown = [&](double x_mm, double y_mm) {  // some lines are drawn beyond the label, to be cut along
        const double left = format.surface_margin_x / 2, top = format.surface_margin_y / 2;
        const double x = std::clamp(x_mm, left, left + format.label_width),
                     y = std::clamp(y_mm, top, top + format.label_height);
        return geo_orient_point(scene.view, {cut(mm_to_units(x)), cut(mm_to_units(y))});
    };
    return sorted(shown(line.x1, line.y1), shown(line.x2, line.y2));
}

int view_count_help_lines(const Document& document)
{
    const size_t own = document.help_lines.size();
    return static_cast<int>(own ? own : doc_spine_lines(document).size());
}

static LONG nearest(const std::vector<double>& places, LONG present)
{
    const auto distance = [present](double place) { return std::abs(place - present); };
    const auto found = std::ranges::min_element(places, {}, distance);
    return found == places.end() ? present : rounded(*found);
}

static void put_on_grid(const Scene& scene, ElementRecord& element, const HelpGrid& grid, GridMarks marks)
{
    const RECT box = geo_get_box_on_circle(scene, element);
    const LONG left = nearest(view_grid_places(grid, marks, scene.view.shown_width_px()), box.left);
    const bool is_below = element.help_line_align & below_help_line;
    const LONG line =
        nearest(view_grid_places(grid, marks, scene.view.shown_height_px()), is_below ? box.top : box.bottom);
    const bool has_room_above = !is_below && line >= height_of(box);
    move_to(scene, element, box, {left, has_room_above ? line - height_of(box) : line});
}

void view_align_element_to_help_line(const Document& document, ElementRecord& element)
{
    if (!(element.help_line_align & on_help_line))
        return;
    const View units = geo_unit_view(document, document.orientation);
    const Scene scene = {document, units};
    if (const auto line = help_line_of(scene, element)) {
        put_on_line(scene, element, *line);
        if (element.help_line_align & on_help_line_only)
            return;
    }
    if (g_canvas.grid.shown)
        put_on_grid(scene, element, g_canvas.grid, GridMarks::lines);
    else if (g_canvas.dots.shown)
        put_on_grid(scene, element, g_canvas.dots, GridMarks::points);
    else if (const auto line = spine_line_of(scene, element))
        put_on_line(scene, element, *line);
}

void view_hang_on_help_line(const Scene& scene, const ElementRecord& before, ElementRecord& element)
{
    ElementRecord on_line = element;
    view_align_element_to_help_line(scene.document, on_line);
    if (geo_stays_on_label(scene, before, on_line))
        element = std::move(on_line);
}

// Letters of another size stand on the same circle round the same centre. Those along the edge of a disc would grow
// beyond it, so they stay beside it, unless the user has chosen the radius.
static void keep_circle(const Document& document, const ElementRecord& before, ElementRecord& text)
{
    if (document.format.is_round() && std::abs(before.arc_radius - geo_get_circle_at_edge(document, before)) <= 1)
        text.arc_radius = text.arc_extra = geo_get_circle_at_edge(document, text);
    geo_keep_arc_centre(document, before, text);
    text_keep_arc_middle(before, text);
}

static int width_in(const Scene& scene, const ElementRecord& text)
{
    return width_of(geo_get_element_view_box(scene, text));
}

// What geo_bring_onto_label does at the edge of a rectangle, along its line alone: others stand above and below it.
static void come_in_from_cut_edge(const Document& document, ElementRecord& text)
{
    const View view = geo_view_to_read(geo_unit_view(document, document.orientation), text);
    const RECT room = geo_get_room(document, view);
    ElementRecord moved = text;
    while (const int cut = draw_find_cut_letters(document, document.elements(), moved)) {
        const RECT box = geo_get_element_view_box({document, view}, moved);
        const int to_middle = (room.left + room.right - box.left - box.right) / 2;
        if (to_middle == 0 || text.is_arc_text())
            return;
        const POINT way = geo_label_direction(view, {std::clamp(to_middle, -cut, cut), 0});
        geo_move_element(moved, way.x, way.y);
    }
    text = std::move(moved);
}

bool view_settle_text(const Scene& before, int index, const Document& document, ElementRecord& text, TextStays stays)
{
    const Scene scene = {document, before.view};
    const ElementRecord& old = before.document.elements()[index];
    if (stays == TextStays::as_held && text.is_arc_text() && old.is_arc_text())
        keep_circle(document, old, text);
    else if (stays == TextStays::as_held)
        for (const int turned : {0, 90}) {  // letters as high as before stay on their line
            View view = geo_view_to_read(before.view, text);
            view.orientation = (view.orientation + turned) % 360;
            const TextHold hold = geo_find_hold({before.document, view}, index);
            if (hold.is_of_price && old.text == text.text)
                continue;  // in another size they begin together, as words do
            if (width_in({before.document, view}, old) != width_in({document, view}, text) &&
                (turned == 0 || hold.anchor == TextAnchor::middle))
                geo_put_back({document, view}, hold, text);
        }
    geo_bring_onto_label(scene, old, text);
    come_in_from_cut_edge(document, text);
    geo_recentre_resized_text(document, text);
    view_hang_on_help_line(scene, old, text);
    return geo_stays_on_label(scene, old, text) &&
           draw_find_cut_letters(document, document.elements(), text) <=
               draw_find_cut_letters(before.document, before.document.elements(), old);
}

void view_align_all_elements(Document& document)
{
    if (document.current_part >= 0) {
        for (ElementRecord& element : document.elements())
            view_align_element_to_help_line(document, element);
        return;
    }
    for (LabelPosition& label : document.labels)
        for (ElementRecord& element : label.elements)
            view_align_element_to_help_line(document, element);
}
