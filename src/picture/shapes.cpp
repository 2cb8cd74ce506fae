#include "picture/shapes.h"

#include <algorithm>

#include "picture/gradient.h"

ElementRecord shape_default()
{
    ElementRecord shape;
    shape.kind = ElementKind::shape;
    shape.set_pen_width(1);
    return shape;
}
ElementRecord g_next_shape = shape_default();

ShapeCode ShapeCode::of(const ElementRecord& element)
{
    const int code = element.shape_code();
    if (code >= fill_gradient)
        return {code - fill_gradient, fill_gradient};
    constexpr int filled[] = {form_ellipse, form_rectangle, form_rounded_rectangle,
                              form_circle,  form_square,    form_freehand};
    const bool is_filled = std::ranges::find(filled, code - fill_color) != std::end(filled);
    return is_filled ? ShapeCode{code - fill_color, fill_color} : ShapeCode{code, fill_none};
}

void ShapeCode::put_into(ElementRecord& element) const { element.set_shape_code(form + fill); }

void shape_turn_gradient(ElementRecord& element, int angle)
{
    if (ShapeCode::of(element).fill != fill_gradient)
        return;
    const Gradient before = {element.color, element.gradient_color, element.gradient_dir};
    const Gradient gradient = before.turned(angle % 360);
    element.color = gradient.first, element.gradient_color = gradient.second;
    element.gradient_dir = gradient.direction;
}

void shape_update_line_bounds(ElementRecord& shape)
{
    const LabelPoint a = shape.first_end(), b = shape.second_end();
    const int half_pen = shape.pen_width() / 2;
    shape.left = std::min(a.x, b.x) - half_pen;
    shape.top = std::min(a.y, b.y) - half_pen;
    shape.right = std::max(a.x, b.x) + half_pen;
    shape.bottom = std::max(a.y, b.y) + half_pen;
    shape.box_width = shape.right - shape.left;
    shape.box_height = shape.bottom - shape.top;
}

SIZE shape_points_extent(const std::vector<LabelPoint>& points)
{
    if (points.empty())
        return {0, 0};
    const auto [left, right] = std::ranges::minmax(points, {}, &LabelPoint::x);
    const auto [top, bottom] = std::ranges::minmax(points, {}, &LabelPoint::y);
    return {right.x - left.x, bottom.y - top.y};
}

std::vector<LabelPoint> shape_turn_points(std::vector<LabelPoint> points, int angle)
{
    const SIZE size = shape_points_extent(points);
    for (LabelPoint& point : points)
        if (angle == 90)
            point = {point.y, size.cx - point.x};
        else if (angle == 180)
            point = {size.cx - point.x, size.cy - point.y};
        else if (angle == 270)
            point = {size.cy - point.y, point.x};
    return points;
}

std::vector<LabelPoint> shape_mirror_points(std::vector<LabelPoint> points)
{
    const int width = shape_points_extent(points).cx;
    for (LabelPoint& point : points)
        point.x = width - point.x;
    return points;
}

struct Preset {
    int steps_x, steps_y;  // its box has so many
    std::vector<LabelPoint> corners;
};

static const Preset& preset_of(int number)
{
    static const Preset presets[preset_count] = {
        {1, 1, {}},
        {2, 2, {{0, 1}, {2, 1}}},
        {2, 1, {{0, 1}, {2, 1}, {1, 0}}},
        {1, 1, {{0, 1}, {1, 1}, {1, 0}, {0, 0}}},
        {2, 4, {{0, 3}, {1, 4}, {2, 3}, {2, 1}, {1, 0}, {0, 1}}},
        {4, 4, {{0, 3}, {1, 4}, {3, 4}, {4, 3}, {4, 1}, {3, 0}, {1, 0}, {0, 1}}},
        {6, 10, {{0, 4}, {4, 4}, {4, 0}, {6, 5}, {4, 10}, {4, 6}, {0, 6}}},
        {6, 10, {{0, 5}, {2, 0}, {2, 4}, {6, 4}, {6, 6}, {2, 6}, {2, 10}}},
        {10, 6, {{0, 2}, {5, 0}, {10, 2}, {6, 2}, {6, 6}, {4, 6}, {4, 2}}},
        {10, 6, {{4, 0}, {6, 0}, {6, 4}, {10, 4}, {5, 6}, {0, 4}, {4, 4}}},
        {6, 6, {{3, 0}, {4, 2}, {6, 3}, {4, 4}, {3, 6}, {2, 4}, {0, 3}, {2, 2}}},
        {14, 14, {{7, 0}, {9, 5}, {14, 6}, {10, 9}, {11, 14}, {7, 11}, {3, 14}, {4, 9}, {0, 6}, {5, 5}}},
        {8,
         20,
         {{4, 0}, {5, 6}, {8, 5}, {6, 10}, {8, 15}, {5, 14}, {4, 20}, {3, 14}, {0, 15}, {2, 10}, {0, 5}, {3, 6}}},
    };
    return presets[number];
}

std::vector<LabelPoint> shape_preset_points(int preset, const RECT& box)
{
    const auto& [steps_x, steps_y, corners] = preset_of(preset);
    std::vector<LabelPoint> points;
    for (const LabelPoint& corner : corners)
        points.push_back({box.left + MulDiv(corner.x, box.right - box.left, steps_x),
                          box.top + MulDiv(corner.y, box.bottom - box.top, steps_y)});
    if (points.size() > 2)
        points.push_back(points[0]);
    return points;
}
