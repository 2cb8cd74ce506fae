#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "canvas/box_gesture.h"
#include "canvas/canvas_state.h"
#include "canvas/gestures.h"
#include "canvas/label_change.h"
#include "canvas/picking.h"
#include "canvas/selecting.h"
#include "canvas/view_aids.h"
#include "doc/document_operations.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "picture/cutouts.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/message.h"

static void add_drawn(ElementRecord element)
{
    if (!doc_has_room_for())
        return;
    change_label([&](Document& document) {
        document.elements().push_back(std::move(element));
        g_open.current_element = static_cast<int>(document.elements().size()) - 1;
    });
    if (g_canvas.tool.mode != ToolMode::freehand)  // strokes follow each other
        canvas_select_dropped({g_open.current_element});
}

// ---- Lines and shapes

// As the user sees it: 1 horizontal, 2 vertical
static int seen_direction(int stored) { return stored == 0 || g_open.view.is_upright() ? stored : 3 - stored; }

// Where an end comes to lie when the pointer is there
static POINT end_of_form(int form, int direction, POINT fixed, POINT pointer)
{
    if (form == form_line)
        return {direction == 2 ? fixed.x : pointer.x, direction == 1 ? fixed.y : pointer.y};
    if (!is_square_form(form))
        return pointer;
    const LONG width = pointer.x - fixed.x, height = pointer.y - fixed.y;
    const LONG side = std::min(std::abs(width), std::abs(height));
    return {fixed.x + (width < 0 ? -side : side), fixed.y + (height < 0 ? -side : side)};
}

static void draw_form(HDC dc, int form, POINT a, POINT b)
{
    if (form == form_line) {
        MoveToEx(dc, a.x, a.y, nullptr);
        LineTo(dc, b.x, b.y);
    } else if (form == form_ellipse || form == form_circle) {
        Ellipse(dc, a.x, a.y, b.x, b.y);
    } else {
        Rectangle(dc, a.x, a.y, b.x, b.y);
    }
}

static void warn_at_the_edge(const ElementRecord& shape)
{
    if (!geo_line_lies_on_label(g_open.scene(), shape))
        ui_message(g_canvas.canvas, txt::linie_koennte_ueber_den_rand, txt::unser_tip);
}

static void draw_shape(POINT start, POINT end)
{
    ElementRecord shape = g_canvas.tool.shape;
    shape.kind = ElementKind::shape;
    geo_place_rotated(g_open.scene(), shape);
    if (ShapeCode::of(shape).form != form_line) {
        const RECT box = box_between(start, end);
        start = {box.left, box.top}, end = {box.right, box.bottom};
    }
    shape.set_ends(geo_get_line_end_at(g_open.view, start), geo_get_line_end_at(g_open.view, end));
    shape_update_line_bounds(shape);
    warn_at_the_edge(shape);
    add_drawn(std::move(shape));
}

static ElementRecord with_line_end(ElementRecord shape, int end, POINT place)  // and on its help line
{
    const LabelPoint at = geo_get_line_end_at(g_open.view, place);
    LabelPoint first = end == 0 ? at : shape.first_end(), second = end == 0 ? shape.second_end() : at;
    if (ShapeCode::of(shape).form != form_line) {
        const RECT box = box_between({first.x, first.y}, {second.x, second.y});
        first = {box.left, box.top}, second = {box.right, box.bottom};
    }
    shape.set_ends(first, second);
    shape_update_line_bounds(shape);
    view_align_element_to_help_line(g_open.document, shape);
    return shape;
}

class MovingLineEnd : public Gesture {
public:
    explicit MovingLineEnd(const Handle& handle) : handle_(handle), form_(ShapeCode::of(shape()).form), end_(handle.at)
    {
    }

    void move(POINT pointer) override
    {
        end_ = end_after(geo_longest_way({pointer.x - handle_.at.x, pointer.y - handle_.at.y},
                                         [this](POINT way) { return has_room(end_after(way)); }));
    }
    void draw(HDC dc) const override { draw_form(dc, form_, handle_.fixed, end_); }
    std::optional<RECT> outline() const override { return RECT{handle_.fixed.x, handle_.fixed.y, end_.x, end_.y}; }
    bool finish() override
    {
        if (end_.x == handle_.at.x && end_.y == handle_.at.y)
            return true;
        const ElementRecord changed = with_line_end(shape(), handle_.point, end_);
        change_label([&](Document& document) { document.elements()[handle_.element] = changed; });
        warn_at_the_edge(changed);
        canvas_select({handle_.element});
        return true;
    }
    bool finish_over(ReleasedOver window) override { return window == ReleasedOver::desk && finish(); }

private:
    const ElementRecord& shape() const { return g_open.document.elements()[handle_.element]; }
    POINT end_after(POINT way) const
    {
        const POINT pointer = {handle_.at.x + way.x, handle_.at.y + way.y};
        return end_of_form(form_, seen_direction(shape().kept_direction()), handle_.fixed, pointer);
    }
    bool has_room(POINT end) const  // what grows on a help line may be lifted by it
    {
        return !(shape().help_line_align & on_help_line) ||
               geo_stays_on_label(g_open.scene(), shape(), with_line_end(shape(), handle_.point, end));
    }

    Handle handle_;
    int form_;
    POINT end_;
};

GesturePtr begin_moving_line_end(const Handle& handle) { return std::make_unique<MovingLineEnd>(handle); }

void BoxGesture::move(POINT pointer)
{
    end_ = end_of_form(form_, g_canvas.tool.shape.kept_direction(), start_, pointer);
}

void BoxGesture::draw(HDC dc) const { draw_form(dc, form_, start_, end_); }

bool BoxGesture::finish()
{
    if (press_.is_drag_to(end_)) {
        action_(start_, end_);
        return true;
    }
    g_canvas.tool = {g_canvas.saved_mode};
    MessageBeep(0);
    canvas_click(start_);
    return true;
}

// ---- Polygons

static ElementRecord polygon_through(const std::vector<POINT>& points)
{
    const RECT box = geo_get_bounds(points);
    const double zoom = g_open.view.zoom;
    std::vector<LabelPoint> corners;
    for (const POINT point : points)
        corners.push_back({nearest((point.x - box.left) * zoom), nearest((point.y - box.top) * zoom)});

    ElementRecord polygon = g_canvas.tool.shape;
    polygon.kind = ElementKind::polygon;
    polygon.points.set(std::move(corners));
    polygon.left = nearest(box.left * zoom);
    polygon.top = nearest(box.top * zoom);
    polygon.box_width = nearest(width_of(box) * zoom);
    polygon.box_height = nearest(height_of(box) * zoom);
    geo_place_rotated(g_open.scene(), polygon);
    return polygon;
}

static std::vector<POINT> preset_points(POINT start, POINT end)
{
    std::vector<POINT> points;
    for (const LabelPoint point : shape_preset_points(g_canvas.tool.shape.shape_preset(), box_between(start, end)))
        points.push_back({point.x, point.y});
    return points;
}

class DrawingPreset : public BoxGesture {
public:
    explicit DrawingPreset(POINT press)
        : BoxGesture(press, [](POINT start, POINT end) { add_drawn(polygon_through(preset_points(start, end))); })
    {
    }
    void draw(HDC dc) const override
    {
        const std::vector<POINT> points = preset_points(start_, end_);
        Polyline(dc, points.data(), static_cast<int>(points.size()));
    }
};

constexpr size_t most_points = 4049;

static void draw_points(HDC dc, const std::vector<POINT>& points)  // as the line will be
{
    const int width = rounded(g_canvas.tool.shape.pen_width() / g_open.view.zoom);
    const UniquePen pen(CreatePen(PS_SOLID, width, g_canvas.tool.shape.pen_color()));
    const SavedDc saved(dc);
    SetROP2(dc, R2_COPYPEN);
    SelectObject(dc, pen.get());
    Polyline(dc, points.data(), static_cast<int>(points.size()));
}

class DrawingFreehand : public Gesture {
public:
    explicit DrawingFreehand(POINT press) : points_{press} {}

    void move(POINT pointer) override
    {
        if (points_.size() >= most_points)
            points_.pop_back();
        points_.push_back(pointer);
    }
    void draw(HDC dc) const override { draw_points(dc, points_); }
    bool finish() override
    {
        const int dot_px = cut(std::ceil(1 / g_open.view.zoom));
        const RECT box = geo_get_bounds(points_);
        if (std::max(width_of(box), height_of(box)) < dot_px)  // a click leaves a dot
            points_.push_back({points_[0].x + dot_px, points_[0].y + dot_px});
        add_drawn(polygon_through(points_));
        return true;
    }
    bool finish_over(ReleasedOver window) override { return window == ReleasedOver::desk && finish(); }

private:
    std::vector<POINT> points_;
};

static void finish_clicked_polygon(const std::vector<POINT>& points)  // it may cut out a picture
{
    Elements& elements = g_open.document.elements();
    ElementRecord polygon = polygon_through(points);
    const int picture = std::exchange(g_canvas.tool, {ToolMode::select}).picture;
    const bool cuts_out =
        picture >= 0 && picture < static_cast<int>(elements.size()) && elements[picture].has_picture();
    if (!cuts_out)
        return add_drawn(std::move(polygon));
    ElementRecord cutout = elements[picture];
    if (!shape_cut_out_picture(cutout, polygon)) {
        MessageBeep(0);
        return;
    }
    change_label([&](Document&) { elements[picture] = std::move(cutout); });
    canvas_select({picture});
}

// Each click is a corner. The polygon is done when one comes back to the first.
class DrawingPolygon : public Gesture {
public:
    explicit DrawingPolygon(POINT press) : corners_{press}, pointer_(press) {}

    void move(POINT pointer) override { pointer_ = pointer; }
    bool has_several_presses() const override { return true; }
    void press_again(POINT pointer) override
    {
        if (corners_.size() < most_points)
            corners_.push_back(pointer);
        else
            MessageBeep(0);
        pointer_ = pointer;
    }
    void take_press_back() override
    {
        if (corners_.size() > 1)
            corners_.pop_back();
    }
    void draw(HDC dc) const override
    {
        MoveToEx(dc, corners_.back().x, corners_.back().y, nullptr);
        LineTo(dc, pointer_.x, pointer_.y);
        if (g_canvas.tool.picture >= 0)  // it will be cut along them: thin, and seen on any photo
            Polyline(dc, corners_.data(), static_cast<int>(corners_.size()));
        else
            draw_points(dc, corners_);
        const POINT first = corners_.front();
        const RECT mark = {first.x - 3, first.y - 3, first.x + 4, first.y + 4};
        fill_area(dc, mark, RGB(255, 255, 0));
    }
    bool finish() override
    {
        constexpr int reach_px = 8;
        const POINT first = corners_.front(), last = corners_.back();
        const bool is_closed =
            corners_.size() > 1 && std::abs(last.x - first.x) <= reach_px && std::abs(last.y - first.y) <= reach_px;
        if (is_closed && corners_.size() == 2) {
            corners_.pop_back();  // a double click: one corner
            return false;
        }
        const bool is_line = corners_.size() == 2 && g_canvas.tool.shape.shape_preset() == 1;
        if (!is_line && !is_closed)
            return false;
        if (is_closed)
            corners_.back() = first;
        finish_clicked_polygon(corners_);
        return true;
    }

private:
    std::vector<POINT> corners_;
    POINT pointer_;
};

GesturePtr begin_drawing(ToolMode tool, POINT press)
{
    canvas_select({});
    switch (tool) {
    case ToolMode::draw_shape:
        if (g_canvas.tool.shape.kind == ElementKind::polygon)
            return std::make_unique<DrawingPreset>(press);
        return std::make_unique<BoxGesture>(press, draw_shape, ShapeCode::of(g_canvas.tool.shape).form);
    case ToolMode::freehand:
        return std::make_unique<DrawingFreehand>(press);
    case ToolMode::polygon_by_clicks:
        return std::make_unique<DrawingPolygon>(press);
    default:
        return begin_framing(tool, press);
    }
}
