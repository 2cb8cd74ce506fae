#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "canvas/canvas_state.h"
#include "canvas/drawing.h"
#include "canvas/element_commands.h"
#include "canvas/gestures.h"
#include "canvas/selecting.h"
#include "geometry/element_box.h"
#include "geometry/overhang.h"
#include "picture/shapes.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/mouse.h"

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
        if (end_.x != handle_.at.x || end_.y != handle_.at.y)
            canvas_set_line_end(handle_.element, handle_.point, end_);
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
               geo_stays_on_label(g_open.scene(), shape(), canvas_with_line_end(shape(), handle_.point, end));
    }

    Handle handle_;
    int form_;
    POINT end_;
};

GesturePtr begin_moving_line_end(const Handle& handle) { return std::make_unique<MovingLineEnd>(handle); }

// Everything that is drawn as a box between two corners, or as a line
class DrawingByBox : public Gesture {
public:
    using Action = void (*)(POINT start, POINT end);
    DrawingByBox(int form, POINT start, Action action)
        : form_(form), start_(start), end_(start), press_{start}, action_(action)
    {
    }

    void move(POINT pointer) override
    {
        end_ = end_of_form(form_, g_canvas.tool.shape.kept_direction(), start_, pointer);
    }
    void draw(HDC dc) const override { draw_form(dc, form_, start_, end_); }
    std::optional<RECT> outline() const override { return RECT{start_.x, start_.y, end_.x, end_.y}; }
    bool finish() override
    {
        if (!press_.is_drag_to(end_))
            canvas_leave_drawing(start_);
        else
            action_(start_, end_);
        return true;
    }

protected:
    int form_;
    POINT start_, end_;
    Press press_;
    Action action_;
};

class DrawingPreset : public DrawingByBox {
public:
    explicit DrawingPreset(POINT start) : DrawingByBox(form_rectangle, start, canvas_draw_preset) {}
    void draw(HDC dc) const override
    {
        std::vector<POINT> points;
        for (const LabelPoint point :
             shape_preset_points(g_canvas.tool.shape.shape_preset(), box_between(start_, end_)))
            points.push_back({point.x, point.y});
        Polyline(dc, points.data(), static_cast<int>(points.size()));
    }
};

// Who fills the label lets go a little beside it: the box ends at the edge then.
class DrawingToTheEdge : public DrawingByBox {
public:
    using DrawingByBox::DrawingByBox;
    bool finish_over(ReleasedOver window) override { return window != ReleasedOver::other_window && finish(); }
};

// A click puts them there as large as they are, also when the hand moves a little.
class PlacingImport : public DrawingToTheEdge {
public:
    explicit PlacingImport(POINT press) : DrawingToTheEdge(form_rectangle, press, canvas_place_import) {}
    bool finish() override
    {
        constexpr int smallest_frame = 5;
        if (std::min(std::abs(end_.x - start_.x), std::abs(end_.y - start_.y)) >= smallest_frame)
            return DrawingByBox::finish();
        canvas_paste_at_point(start_);
        return true;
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
        canvas_draw_polygon(points_);
        return true;
    }
    bool finish_over(ReleasedOver window) override { return window == ReleasedOver::desk && finish(); }

private:
    std::vector<POINT> points_;
};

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
        canvas_finish_clicked_polygon(corners_);
        return true;
    }

private:
    std::vector<POINT> corners_;
    POINT pointer_;
};

static GesturePtr begin_drawing_shape(POINT press)
{
    if (g_canvas.tool.shape.kind == ElementKind::polygon)
        return std::make_unique<DrawingPreset>(press);
    return std::make_unique<DrawingByBox>(ShapeCode::of(g_canvas.tool.shape).form, press, canvas_draw_shape);
}

GesturePtr begin_drawing(ToolMode tool, POINT press)
{
    canvas_select({});
    switch (tool) {
    case ToolMode::draw_shape:
        return begin_drawing_shape(press);
    case ToolMode::freehand:
        return std::make_unique<DrawingFreehand>(press);
    case ToolMode::polygon_by_clicks:
        return std::make_unique<DrawingPolygon>(press);
    case ToolMode::crop_picture:
        return std::make_unique<DrawingToTheEdge>(form_rectangle, press, canvas_crop_picture);
    case ToolMode::frame_text_box:
        return std::make_unique<DrawingByBox>(form_rectangle, press, canvas_frame_text_box);
    case ToolMode::frame_work_area:
        return std::make_unique<DrawingToTheEdge>(form_rectangle, press, canvas_add_work_area);
    case ToolMode::place_import:
        return std::make_unique<PlacingImport>(press);
    default:
        return nullptr;
    }
}

GesturePtr begin_changing_work_area(POINT fixed_corner)
{
    return std::make_unique<DrawingToTheEdge>(form_rectangle, fixed_corner, canvas_change_work_area);
}
