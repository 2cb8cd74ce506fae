#include <algorithm>
#include <cmath>
#include <numeric>

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/text_box_layout.h"
#include "render/clip.h"
#include "render/drawers.h"
#include "render/text_line.h"
#include "support/measure.h"
#include "text/arc_text.h"

void draw_text_element(HDC dc, const Scene& scene, const ElementRecord& element)
{
    if (element.text.empty())
        return;  // nor a ground for it
    const auto corners = geo_get_text_outline(scene, element);
    const int angle = geo_add_orientation(scene.view, element.angle);
    if (element.has_state(state_opaque_text))
        fill_corners(dc, corners, element.ground_color());
    const TextPen pen(dc, scene.view, element);
    draw_in_style(dc, scene.view, element, angle, corners, [&] {
        draw_text_run(dc, scene.view, element, corners[0], element.text, text_char_advances(element));
    });
}

void draw_arc_text_element(HDC dc, const Scene& scene, const ElementRecord& element)
{
    const View& view = scene.view;
    const ArcPlace place = geo_get_arc_place(scene, element);
    if (place.radius < 1)
        return;
    const int reach = place.radius + place.letter_height;
    const POINT centre = place.centre;
    const std::array<POINT, 4> corners = {{{centre.x - reach, centre.y - reach},
                                           {centre.x + reach, centre.y - reach},
                                           {centre.x - reach, centre.y + reach},
                                           {centre.x + reach, centre.y + reach}}};
    const int angle = geo_add_orientation(view, 0);
    if (element.has_state(state_opaque_text)) {
        ElementRecord ground = element;
        ground.color = element.ground_color();
        ground.style_flags &= style_mirrored;
        draw_in_style(dc, view, ground, angle, corners, [&] { text_draw_arc_ground(dc, element, place); });
    }
    const TextPen pen(dc, view, element);
    draw_in_style(dc, view, element, angle, corners, [&] {
        text_draw_arc_text(dc, element, text_element_font(element, geo_get_font_height(view, element)), place,
                           [&](COLORREF color, const auto& write) { write_in_color(dc, view, element, color, write); });
    });
}

static int dots_to_px(int dots, const View& view) { return rounded(dots / dots_per_unit / view.zoom); }

// A line, or all of them, as it lies in a text box that is seen at an angle
static std::array<POINT, 4> place_in_box(const View& view, POINT box_start, POINT place, SIZE size, int angle)
{
    const SIZE offset = {dots_to_px(place.x, view), dots_to_px(place.y, view)};
    const POINT start = geo_get_turned_corners(box_start, offset, angle)[3];
    return geo_get_turned_corners(start, {dots_to_px(size.cx, view), dots_to_px(size.cy, view)}, angle);
}

// A red corner below the last letters tells that more of the text has no room.
static void mark_missing_text(HDC dc, const std::array<POINT, 4>& box)
{
    constexpr int side_px = 10;
    const POINT corner = box[3];
    const auto towards = [&](POINT other) {
        const double part = side_px / std::max(std::hypot(other.x - corner.x, other.y - corner.y), 1.0 * side_px);
        return POINT{corner.x + rounded((other.x - corner.x) * part), corner.y + rounded((other.y - corner.y) * part)};
    };
    const POINT mark[] = {corner, towards(box[1]), towards(box[2])};
    const UniqueBrush red(CreateSolidBrush(RGB(255, 0, 0)));
    const Selected brush(dc, red.get()), no_pen(dc, GetStockObject(NULL_PEN));
    Polygon(dc, mark, 3);
}

static void draw_textbox_lines(HDC dc, const Scene& scene, const ElementRecord& element)
{
    const View& view = scene.view;
    const int angle = geo_add_orientation(view, element.angle), layout = element.box_layout();
    const auto corners = geo_get_text_outline(scene, element);
    if (element.has_state(state_box_background))
        fill_corners(dc, corners, element.box_color);

    const SIZE box = {cut(element.box_width * dots_per_unit), cut(element.box_height * dots_per_unit)};
    const FontMetrics& font = text_select_element_font(element);
    const auto lines = textbox_lay_out(element);
    if (lines.empty())
        return;
    const LONG text_end = lines.back().place.y + font.cell_height;  // the last line may hang out a little
    const auto frame = place_in_box(view, corners[0], {0, 0}, {box.cx, std::max(box.cy, text_end)}, angle);

    const TextPen pen(dc, view, element);
    if (!(layout & box_not_clipped)) {
        const POINT border[] = {frame[0], frame[1], frame[3], frame[2]};
        clip_to_region(dc, UniqueRegion(CreatePolygonRgn(border, 4, WINDING)));
    }
    if (element.has_state(state_opaque_text))
        for (const TextBoxLine& line : lines) {
            const int width = std::accumulate(line.advances.begin(), line.advances.end(), 0);
            fill_corners(dc, place_in_box(view, corners[0], line.place, {width, font.cell_height}, angle),
                         element.ground_color());
        }
    draw_in_style(dc, view, element, angle, frame, [&] {
        for (const TextBoxLine& line : lines)
            draw_text_run(dc, view, element, place_in_box(view, corners[0], line.place, {}, angle)[0], line.text,
                          line.advances);
    });
}

void draw_textbox_element(HDC dc, const Scene& scene, const ElementRecord& element)
{
    draw_textbox_lines(dc, scene, element);
    if (scene.view.target == View::screen && !textbox_missing_text(element).empty())
        mark_missing_text(dc, geo_get_text_outline(scene, element));
}
