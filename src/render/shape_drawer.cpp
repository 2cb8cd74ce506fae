#include <algorithm>

#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "picture/gradient.h"
#include "render/clip.h"
#include "render/drawers.h"
#include "support/measure.h"

enum class ShapeOutline { ellipse, rectangle, rounded_rectangle };
enum class Fill { none, color, gradient };

struct DrawnForm {
    int code;
    ShapeOutline outline;
    Fill fill;
    bool is_square = false;  // as wide as high
};
constexpr DrawnForm shape_forms[] = {{1, ShapeOutline::ellipse, Fill::none},
                                     {2, ShapeOutline::rectangle, Fill::none},
                                     {3, ShapeOutline::ellipse, Fill::color},
                                     {4, ShapeOutline::rectangle, Fill::color},
                                     {5, ShapeOutline::rounded_rectangle, Fill::none},
                                     {7, ShapeOutline::rounded_rectangle, Fill::color},
                                     {11, ShapeOutline::ellipse, Fill::none, true},
                                     {12, ShapeOutline::rectangle, Fill::none, true},
                                     {13, ShapeOutline::ellipse, Fill::color, true},
                                     {14, ShapeOutline::rectangle, Fill::color, true},
                                     {151, ShapeOutline::ellipse, Fill::gradient},
                                     {152, ShapeOutline::rectangle, Fill::gradient},
                                     {155, ShapeOutline::rounded_rectangle, Fill::gradient},
                                     {161, ShapeOutline::ellipse, Fill::gradient, true},
                                     {162, ShapeOutline::rectangle, Fill::gradient, true},
                                     {165, ShapeOutline::rounded_rectangle, Fill::gradient, true}};

static UniquePen create_pen(const View& view, const ElementRecord& element)
{
    const int width = rounded(element.pen_width() / view.zoom);
    const bool is_dashed = element.pen_style() != PS_SOLID;  // wide pens know no dashes
    return UniquePen(CreatePen(element.pen_style(), is_dashed ? std::min(width, 1) : width, element.color2));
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
    const UniquePen pen = create_pen(scene.view, element);
    const Selected selected_pen(dc, pen.get());
    const auto form = std::ranges::find(shape_forms, element.shape_code(), &DrawnForm::code);
    if (form == std::end(shape_forms)) {
        const auto ends = geo_get_line_ends(scene, element);
        MoveToEx(dc, ends[0].x, ends[0].y, nullptr);
        LineTo(dc, ends[1].x, ends[1].y);
        return;
    }

    const RECT box = geo_get_shape_box(scene, element, form->is_square);
    int corner = 0;
    if (form->outline == ShapeOutline::rounded_rectangle)
        corner = rounded(mm_to_units(element.corner_mm()) / scene.view.zoom);
    if (form->fill == Fill::gradient) {
        clip_to_region(dc, region_of(form->outline, box, corner));
        return color_paint_gradient_box(dc, box, element_gradient(scene.view, element));
    }
    const UniqueBrush brush(form->fill == Fill::color ? CreateSolidBrush(element.color) : nullptr);
    const Selected selected_brush(dc, brush ? brush.get() : GetStockObject(NULL_BRUSH));
    draw_outline(dc, form->outline, box, corner);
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
    const UniquePen pen = create_pen(scene.view, element);
    const Selected selected_pen(dc, pen.get());
    if (fill < first_filled_polygon || fill == freehand_line) {
        Polyline(dc, points.data(), count);
        return;
    }
    const UniqueBrush brush(CreateSolidBrush(element.color));
    const Selected selected_brush(dc, brush.get());
    SetPolyFillMode(dc, WINDING);
    Polygon(dc, points.data(), count);
}
