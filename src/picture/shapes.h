#pragma once
#include <windows.h>

#include <vector>

#include "doc/element_record.h"

// Lines, shapes and polygons.

// ElementRecord::shape_code() is the sum of a form and a fill.
enum ShapeForm : int {
    form_line = 0,
    form_ellipse = 1,
    form_rectangle = 2,
    form_rounded_rectangle = 5,
    form_circle = 11,
    form_square = 12,
    form_rounded_square = 15,  // some files have it, with a gradient
    form_freehand = 99,        // also polygons that are drawn by clicks
};
constexpr bool is_square_form(int form)  // as wide as high
{
    return form == form_circle || form == form_square || form == form_rounded_square;
}
enum ShapeFill : int { fill_none = 0, fill_color = 2, fill_gradient = 150 };

struct ShapeCode {
    int form = form_line, fill = fill_none;

    static ShapeCode of(const ElementRecord& element);
    void put_into(ElementRecord& element) const;
};

// What is drawn next, without its place: commands and the line sheet choose it and give it to the tool. Pen, filling
// and colours stay for the one after it. A line's corner_mm() keeps it horizontal (1) or vertical (2); a polygon's
// sub_kind is its preset.
extern ElementRecord g_next_shape;
ElementRecord shape_default();  // a thin black line, and nothing is filled

constexpr int most_pen_width = 98;

void shape_turn_gradient(ElementRecord& element, int angle);  // by quarter turns, counter-clockwise
void shape_update_line_bounds(ElementRecord& shape);          // its box, from its ends and its pen

// Points of a polygon and the box that they fill, from its corner. Turned counter-clockwise, by quarter turns, and
// mirrored they begin at the corner of their new box.
SIZE shape_points_extent(const std::vector<LabelPoint>& points);
std::vector<LabelPoint> shape_turn_points(std::vector<LabelPoint> points, int angle);
std::vector<LabelPoint> shape_mirror_points(std::vector<LabelPoint> points);

// Polygons that are drawn by a box: 2 triangle, 3 quadrilateral, 4 hexagon, 5 octagon, arrows to the right 6, left 7,
// up 8 and down 9, stars with four 10, five 11 and six 12 points. 1 is a line, 0 has no points.
constexpr int preset_count = 13;
std::vector<LabelPoint> shape_preset_points(int preset, const RECT& box);  // the last is the first again
