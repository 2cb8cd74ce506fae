#include <algorithm>
#include <cmath>
#include <functional>
#include <span>
#include <vector>

#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "picture/gradient.h"
#include "picture/shapes.h"
#include "render/clip.h"
#include "render/drawers.h"
#include "support/line_width.h"
#include "support/measure.h"

enum class ShapeOutline { ellipse, rectangle, rounded_rectangle };

struct DrawnForm {
    int form;
    ShapeOutline outline;
};
constexpr DrawnForm drawn_forms[] = {{form_ellipse, ShapeOutline::ellipse},
                                     {form_circle, ShapeOutline::ellipse},
                                     {form_rectangle, ShapeOutline::rectangle},
                                     {form_square, ShapeOutline::rectangle},
                                     {form_rounded_rectangle, ShapeOutline::rounded_rectangle},
                                     {form_rounded_square, ShapeOutline::rounded_rectangle}};

// Dashes and gaps in turn, in pixels of the screen at 100 %, by pen styles from PS_DASH on
static const std::vector<double> dash_patterns[] = {{18, 6}, {3, 3}, {9, 6, 3, 6}, {9, 3, 3, 3, 3, 3}};

static void draw_dashes(HDC dc, std::span<const POINT> line, const std::vector<double>& pattern, double unit_px)
{
    size_t part = 0;
    double left = pattern[0] * unit_px;
    std::vector<POINT> dash = {line[0]};
    for (size_t i = 1; i < line.size(); ++i) {
        const double dx = line[i].x - line[i - 1].x, dy = line[i].y - line[i - 1].y, length = std::hypot(dx, dy);
        double at = 0;
        for (; length - at > left; left = pattern[part] * unit_px) {
            at += left;
            dash.push_back(
                {line[i - 1].x + std::lround(dx * at / length), line[i - 1].y + std::lround(dy * at / length)});
            if (part % 2 == 0)
                Polyline(dc, dash.data(), static_cast<int>(dash.size()));
            dash = {dash.back()};
            part = (part + 1) % pattern.size();
        }
        left -= length - at;
        dash.push_back(line[i]);
    }
    if (part % 2 == 0)
        Polyline(dc, dash.data(), static_cast<int>(dash.size()));
}

// The lines of what is drawn, each closed one ending where it began
static std::vector<std::vector<POINT>> outlines_of(HDC dc, const std::function<void()>& draw)
{
    BeginPath(dc);
    draw();
    EndPath(dc);
    FlattenPath(dc);
    std::vector<POINT> points(std::max(GetPath(dc, nullptr, nullptr, 0), 0));
    std::vector<BYTE> types(points.size());
    GetPath(dc, points.data(), types.data(), static_cast<int>(points.size()));
    AbortPath(dc);
    std::vector<std::vector<POINT>> lines;
    for (size_t i = 0; i < points.size(); ++i) {
        if (types[i] == PT_MOVETO || lines.empty())
            lines.emplace_back();
        lines.back().push_back(points[i]);
        if (types[i] & PT_CLOSEFIGURE)
            lines.back().push_back(lines.back().front());
    }
    return lines;
}

static int pen_px(const View& view, const ElementRecord& element)
{
    const int width = element.pen_width();  // 0 = the thinnest
    return line_width_px(width ? width : thinnest_line, view.zoom);
}

static bool has_sharp_corners(const ElementRecord& element)
{
    const int form = ShapeCode::of(element).form;
    return element.kind == ElementKind::shape ? form == form_rectangle || form == form_square
                                              : element.shape_preset() != 0;
}

// Wide pens round corners, but only outside.
static UniquePen make_pen(const ElementRecord& element, int width)
{
    if (width < 2 || !has_sharp_corners(element))
        return UniquePen(CreatePen(element.pen_style(), width, element.pen_color()));
    const LOGBRUSH ink = {BS_SOLID, element.pen_color(), 0};
    return UniquePen(ExtCreatePen(PS_GEOMETRIC | PS_JOIN_MITER | element.pen_style(), width, &ink, 0, nullptr));
}

// Draws with the element's pen. Dashed ones are a pixel wide, on paper as wide as that of the screen: there each dash
// is a line of its own, for wide pens know none.
static void draw_with_pen(HDC dc, const View& view, const ElementRecord& element, const std::function<void()>& draw)
{
    const int style = element.pen_style(), width = pen_px(view, element);
    const bool is_dashed = style >= PS_DASH && style <= PS_DASHDOTDOT;
    const int dash_width = std::min(width, line_width_px(screen_line, view.zoom));
    if (!is_dashed || dash_width < 2) {
        const UniquePen pen = make_pen(element, is_dashed ? dash_width : width);
        const Selected selected(dc, pen.get());
        return draw();
    }
    {
        const Selected no_pen(dc, GetStockObject(NULL_PEN));
        draw();  // what fills it
    }
    const LOGBRUSH ink = {BS_SOLID, element.pen_color(), 0};
    const UniquePen pen(ExtCreatePen(PS_GEOMETRIC | PS_ENDCAP_FLAT, dash_width, &ink, 0, nullptr));
    const Selected selected(dc, pen.get());
    for (const std::vector<POINT>& line : outlines_of(dc, draw))
        draw_dashes(dc, line, dash_patterns[style - PS_DASH], 1 / view.zoom);
}

static Gradient element_gradient(const View& view, const ElementRecord& element)
{
    const Gradient gradient = {element.color, element.gradient_color, element.gradient_dir};
    return gradient.turned(geo_add_orientation(view, element.angle));
}

static void draw_outline(HDC dc, ShapeOutline outline, const RECT& box, int corner)
{
    if (outline == ShapeOutline::ellipse)
        Ellipse(dc, box.left, box.top, box.right, box.bottom);
    else if (outline == ShapeOutline::rectangle)
        Rectangle(dc, box.left, box.top, box.right, box.bottom);
    else
        RoundRect(dc, box.left, box.top, box.right, box.bottom, corner, corner);
}

static UniqueRegion region_of(ShapeOutline outline, const RECT& box, int corner)
{
    if (outline == ShapeOutline::ellipse)
        return UniqueRegion(CreateEllipticRgnIndirect(&box));
    return UniqueRegion(CreateRoundRectRgn(box.left, box.top, box.right, box.bottom, corner, corner));
}

void draw_shape_element(HDC dc, const Scene& scene, const ElementRecord& element)
{
    const SavedDc saved(dc);
    SetBkMode(dc, TRANSPARENT);  // what lies below shows through the gaps of dashed lines
    const ShapeCode code = ShapeCode::of(element);
    const auto drawn = std::ranges::find(drawn_forms, code.form, &DrawnForm::form);
    if (drawn == std::end(drawn_forms)) {
        const auto ends = geo_get_line_ends(scene, element);
        return draw_with_pen(dc, scene.view, element, [&] {
            MoveToEx(dc, ends[0].x, ends[0].y, nullptr);
            LineTo(dc, ends[1].x, ends[1].y);
        });
    }

    const RECT box = geo_get_shape_box(scene, element, is_square_form(code.form));
    int corner = 0;
    if (drawn->outline == ShapeOutline::rounded_rectangle)
        corner = rounded(mm_to_units(element.corner_mm()) / scene.view.zoom);
    if (code.fill == fill_gradient) {
        clip_to_region(dc, region_of(drawn->outline, box, corner));
        return color_paint_gradient_box(dc, box, element_gradient(scene.view, element));
    }
    const UniqueBrush brush(code.fill == fill_color ? CreateSolidBrush(element.color) : nullptr);
    const Selected selected_brush(dc, brush ? brush.get() : GetStockObject(NULL_BRUSH));
    draw_with_pen(dc, scene.view, element, [&] { draw_outline(dc, drawn->outline, box, corner); });
}

constexpr int freehand_line = 99, first_filled_polygon = 3, first_gradient_polygon = 150;  // fill codes of polygons

void draw_polygon_element(HDC dc, const Scene& scene, const ElementRecord& element)
{
    const std::vector<POINT> points = geo_get_polygon_points(scene, element);
    const int count = static_cast<int>(points.size()), fill = element.shape_code();
    if (count < 2)
        return;
    const SavedDc saved(dc);
    SetBkMode(dc, TRANSPARENT);
    if (fill >= first_gradient_polygon) {
        clip_to_region(dc, UniqueRegion(CreatePolygonRgn(points.data(), count, WINDING)));
        const RECT box = geo_get_element_view_box(scene, element);
        return color_paint_gradient_box(dc, box, element_gradient(scene.view, element));
    }
    if (fill < first_filled_polygon || fill == freehand_line)
        return draw_with_pen(dc, scene.view, element, [&] { Polyline(dc, points.data(), count); });
    const UniqueBrush brush(CreateSolidBrush(element.color));
    const Selected selected_brush(dc, brush.get());
    SetPolyFillMode(dc, WINDING);
    draw_with_pen(dc, scene.view, element, [&] { Polygon(dc, points.data(), count); });
}
