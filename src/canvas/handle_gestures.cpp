#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <span>
#include <tuple>
#include <vector>

#include "canvas/canvas_state.h"
#include "canvas/element_commands.h"
#include "canvas/gestures.h"
#include "canvas/label_change.h"
#include "canvas/picking.h"
#include "canvas/selecting.h"
#include "canvas/view_aids.h"
#include "geometry/bending.h"
#include "geometry/centring.h"
#include "geometry/dragged_size.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/resizing.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/new_text.h"
#include "ui/painting.h"

static void draw_box(HDC dc, const RECT& box, bool with_lines = true)  // to the rulers
{
    ui_draw_drag_frame(dc, {box.left, box.top}, {box.right, box.bottom}, with_lines && g_canvas.rulers);
}

static POINT way_from_press(POINT pointer) { return {pointer.x - g_canvas.clicked.x, pointer.y - g_canvas.clicked.y}; }

static ElementRecord& element_of(const Handle& handle) { return g_open.document.elements()[handle.element]; }

// Also where its help line then puts it
static bool has_room(const ElementRecord& element, ElementRecord changed)
{
    view_align_element_to_help_line(g_open.document, changed);
    return geo_stays_on_label(g_open.scene(), element, changed);
}

// From the press to the pointer, as far as the element has room. `change` does to it what the gesture would.
template <class Change>
static POINT possible_way(const Handle& handle, POINT pointer, Change change)
{
    const ElementRecord& element = element_of(handle);
    return geo_longest_way(way_from_press(pointer), [&](POINT way) {
        ElementRecord changed = element;
        change(changed, way);
        return has_room(element, std::move(changed));
    });
}

// By a side, all that are selected and have it, too, are stretched alike, each at its place.
class Resizing : public Gesture {
public:
    Resizing(const Handle& handle, BoxSide side) : side_(side)
    {
        add(handle.element);
        for (const Handle& other : geo_get_handles(g_open.scene(), g_open.selection))
            if (other.element != handle.element &&
                std::tie(other.role, other.side_x, other.side_y, other.point) ==
                    std::tie(handle.role, handle.side_x, handle.side_y, handle.point))
                add(other.element);
    }

    void move(POINT pointer) override
    {
        const POINT way = geo_longest_way(way_from_press(pointer), [this](POINT way) {
            drag(way);
            return std::ranges::all_of(resized_, [this](const Resized& one) {
                const ElementRecord& element = g_open.document.elements()[one.element];
                return has_room(element, resize(element, one));
            });
        });
        drag(way);
    }
    void draw(HDC dc) const override
    {
        for (const Resized& one : resized_)
            draw_box(dc, one.to, &one == &resized_[0]);
    }
    std::optional<RECT> outline() const override { return resized_[0].to; }
    bool finish() override
    {
        if (EqualRect(&resized_[0].from, &resized_[0].to))
            return true;
        change_label([this](Document& document) {
            for (const Resized& one : resized_)
                document.elements()[one.element] = resize(document.elements()[one.element], one);
        });
        return true;
    }
    bool finish_over(ReleasedOver window) override
    {
        if (window == ReleasedOver::sheet_panel && side_.x != 0 && side_.y != 0 && g_open.selection.size() == 1) {
            canvas_maximize_element();
            return true;
        }
        return window == ReleasedOver::desk && finish();
    }

private:
    struct Resized {
        int element;
        RECT from, to;
        SIZE smallest;
        std::optional<double> ratio;
    };

    void add(int index)
    {
        const Scene scene = g_open.scene();
        const ElementRecord& element = scene.document.elements()[index];
        const RECT box = geo_get_element_view_box(scene, element);
        resized_.push_back({index, box, box, geo_smallest_size(scene, element), geo_kept_ratio(scene, element)});
    }
    // The first one follows the mouse, the others take its factors.
    void drag(POINT way)
    {
        const auto drag_one = [this](Resized& one, POINT own_way) {
            one.to = geo_drag_box(one.from, side_, own_way, one.smallest, one.ratio);
        };
        drag_one(resized_[0], way);
        const auto& [element, from, to, smallest, ratio] = resized_[0];
        const int wider = width_of(to) - width_of(from), higher = height_of(to) - height_of(from);
        for (Resized& one : std::span(resized_).subspan(1))
            drag_one(one, {side_.x * MulDiv(wider, width_of(one.from), std::max(width_of(from), 1)),
                           side_.y * MulDiv(higher, height_of(one.from), std::max(height_of(from), 1))});
    }
    ElementRecord resize(ElementRecord element, const Resized& one) const
    {
        geo_resize_element(g_open.scene(), element, one.from, one.to, side_);
        return element;
    }

    BoxSide side_;
    std::vector<Resized> resized_;
};

// Texts grow with their font, along their own direction.
class ScalingText : public Gesture {
public:
    explicit ScalingText(const Handle& handle)
        : handle_(handle), angle_(geo_add_orientation(g_open.view, element_of(handle).angle)), size_(size_to(handle.at))
    {
    }

    void move(POINT pointer) override
    {
        const POINT way =
            possible_way(handle_, pointer, [&](ElementRecord& text, POINT way) { scale(text, size_after(way)); });
        size_ = size_after(way);
        has_moved_ = way.x != 0 || way.y != 0;
    }
    void draw(HDC dc) const override
    {
        const auto corners = geo_get_turned_corners(handle_.fixed, size_, angle_);
        const POINT outline[] = {corners[0], corners[1], corners[3], corners[2], corners[0]};
        Polyline(dc, outline, 5);
    }
    bool finish() override
    {
        if (!has_moved_)
            return true;
        change_label([this](Document&) { scale(element_of(handle_), size_); });
        text_take_font_of(element_of(handle_));
        return true;
    }
    bool finish_over(ReleasedOver window) override { return window == ReleasedOver::desk && finish(); }

private:
    static void scale(ElementRecord& text, SIZE size)
    {
        const double zoom = g_open.view.zoom;
        geo_fit_text_to_size(g_open.scene(), text, {nearest(size.cx * zoom), nearest(size.cy * zoom)});
        geo_recentre_element(g_open.document, text);
    }
    SIZE size_after(POINT way) const
    {
        constexpr LONG smallest_px = 10;
        const SIZE size = size_to({handle_.at.x + way.x, handle_.at.y + way.y});
        return {std::max(size.cx, smallest_px), std::max(size.cy, smallest_px)};
    }
    SIZE size_to(POINT corner) const  // as seen along the text and across it
    {
        const double turn = angle_ * std::numbers::pi / 180, x = corner.x - handle_.fixed.x,
                     y = corner.y - handle_.fixed.y;
        return {nearest(x * std::cos(turn) - y * std::sin(turn)), nearest(x * std::sin(turn) + y * std::cos(turn))};
    }

    Handle handle_;
    int angle_;
    SIZE size_;
    bool has_moved_ = false;
};

static BoxSide side_towards(POINT at, POINT fixed) { return {at.x < fixed.x ? -1 : 1, at.y < fixed.y ? -1 : 1}; }

// All that is selected is one drawing: it grows with its lines and with the room between its parts, whichever corner of
// them is dragged. That of a group scales the group. The handle follows the mouse, and the opposite corner of all
// stays.
class ScalingSelection : public Gesture {
public:
    explicit ScalingSelection(const Handle& handle)
        : group_(handle.role == Handle::group_corner ? handle.element : 0), side_(side_towards(handle.at, handle.fixed))
    {
        const Handle whole =
            group_ ? handle : geo_get_handles(g_open.scene(), g_open.selection, /*scale_tool=*/true).front();
        pivot_ = {side_.x < 0 ? whole.at.x : whole.fixed.x, side_.y < 0 ? whole.at.y : whole.fixed.y};
        end_ = {side_.x < 0 ? whole.fixed.x : whole.at.x, side_.y < 0 ? whole.fixed.y : whole.at.y};
        reach_ = {std::max(std::abs(handle.at.x - pivot_.x), 1L), std::max(std::abs(handle.at.y - pivot_.y), 1L)};
    }

    void move(POINT pointer) override
    {
        factor_ = factor_after(geo_longest_way(way_from_press(pointer), [this](POINT way) {
            const Elements scaled = canvas_scaled_selection(factor_after(way), pivot_, group_);
            return std::ranges::all_of(g_open.selection, [&](int index) {
                return has_room(g_open.document.elements()[index], scaled[index]);
            });
        }));
    }
    void draw(HDC dc) const override { draw_box(dc, *outline()); }
    std::optional<RECT> outline() const override
    {
        const POINT end = {pivot_.x + nearest((end_.x - pivot_.x) * factor_),
                           pivot_.y + nearest((end_.y - pivot_.y) * factor_)};
        return RECT{std::min(pivot_.x, end.x), std::min(pivot_.y, end.y), std::max(pivot_.x, end.x),
                    std::max(pivot_.y, end.y)};
    }
    bool finish() override
    {
        if (factor_ != 1)
            change_label([this](Document&) { canvas_scale_selection(factor_, pivot_, group_); });
        return true;
    }
    bool finish_over(ReleasedOver window) override { return window == ReleasedOver::desk && finish(); }

private:
    double factor_after(POINT way) const
    {
        constexpr int flat = 4;  // a level line at the top tells nothing about the height
        const BoxSide sides = {reach_.x * flat > reach_.y, reach_.y * flat > reach_.x};
        const RECT to = geo_drag_box({0, 0, reach_.x, reach_.y}, sides, {side_.x * way.x, side_.y * way.y}, {1, 1},
                                     reach_.x / double(reach_.y));
        return reach_.x > reach_.y ? to.right / double(reach_.x) : to.bottom / double(reach_.y);
    }

    int group_;
    BoxSide side_;
    POINT pivot_, end_;  // corners of all
    POINT reach_;        // from there to the handle
    double factor_ = 1;
};

// One point of a polygon or of a text shape's curves
class MovingPoint : public Gesture {
public:
    explicit MovingPoint(const Handle& handle) : handle_(handle)
    {
        const ElementRecord& element = element_of(handle);
        const RECT box = geo_get_element_view_box(g_open.scene(), element);
        const double zoom = g_open.view.zoom;
        for (const LabelPoint& point : *list_in(element))
            shown_.push_back({box.left + cut(point.x / zoom), box.top + cut(point.y / zoom)});
    }

    void move(POINT pointer) override
    {
        way_ = possible_way(handle_, pointer, [&](ElementRecord& element, POINT way) { change(element, way); });
        put(shown_, POINT{handle_.at.x + way_.x, handle_.at.y + way_.y});
    }
    void draw(HDC dc) const override { Polyline(dc, shown_.data(), static_cast<int>(shown_.size())); }
    bool finish() override
    {
        if (way_.x == 0 && way_.y == 0)
            return true;
        change_label([this](Document&) { change(element_of(handle_), way_); });
        return true;
    }

private:
    const PointList& list_in(const ElementRecord& element) const
    {
        return handle_.role == Handle::lower_curve_point ? element.points2 : element.points;
    }
    void change(ElementRecord& element, POINT way) const
    {
        const double zoom = g_open.view.zoom;
        std::vector<LabelPoint> points = *list_in(element);
        const LabelPoint before = points[handle_.point];
        put(points, LabelPoint{before.x + nearest(way.x * zoom), before.y + nearest(way.y * zoom)});
        PointList upper = element.points, lower = element.points2;
        (handle_.role == Handle::lower_curve_point ? lower : upper).set(std::move(points));
        geo_set_points(g_open.scene(), element, upper, lower);
    }
    template <class Point>
    void put(std::vector<Point>& points, Point point) const
    {
        const PointList& list = list_in(element_of(handle_));
        const int last = static_cast<int>(points.size()) - 1;
        points[handle_.point] = point;
        if (list->front() == list->back() && (handle_.point == 0 || handle_.point == last))  // it is closed
            points.front() = points.back() = point;
    }

    Handle handle_;
    std::vector<POINT> shown_;
    POINT way_ = {};
};

// The circle of an arc text turns with its handle, and grows or shrinks.
class BendingText : public Gesture {
public:
    explicit BendingText(const Handle& handle) : handle_(handle), to_(handle.at) {}

    void move(POINT pointer) override { to_ = pointer; }
    void draw(HDC dc) const override
    {
        MoveToEx(dc, handle_.fixed.x, handle_.fixed.y, nullptr);
        LineTo(dc, to_.x, to_.y);
    }
    bool finish() override
    {
        if (to_.x == handle_.at.x && to_.y == handle_.at.y)
            return true;
        ElementRecord bent = element_of(handle_);
        if (!geo_bend_arc_text(g_open.scene(), bent, handle_.fixed, to_)) {
            MessageBeep(0);
            return true;
        }
        change_label([&](Document&) { element_of(handle_) = bent; });
        return true;
    }
    bool finish_over(ReleasedOver window) override  // who turns a large circle follows it off the label
    {
        return window == ReleasedOver::desk && element_of(handle_).has_style(style_keeps_circle) && finish();
    }

private:
    Handle handle_;
    POINT to_;
};

// Several are scaled by any corner or end; a side stretches those that have it.
static bool is_corner_of_several(const Handle& handle)
{
    constexpr Handle::Role ends[] = {Handle::text_box_corner, Handle::font_size, Handle::turned_font_size,
                                     Handle::line_end};
    const bool is_corner = handle.side_x != 0 && handle.side_y != 0;
    return g_open.selection.size() > 1 && (is_corner || std::ranges::count(ends, handle.role));
}

static GesturePtr begin_at_handle(const Handle& handle)
{
    if (is_corner_of_several(handle))
        return std::make_unique<ScalingSelection>(handle);
    switch (handle.role) {
    case Handle::box_side:
        return std::make_unique<Resizing>(handle, BoxSide{handle.side_x, handle.side_y});
    case Handle::text_box_corner:
        return std::make_unique<Resizing>(handle, side_towards(handle.at, handle.fixed));
    case Handle::font_size:
    case Handle::turned_font_size:
        return std::make_unique<ScalingText>(handle);
    case Handle::line_end:
        return begin_moving_line_end(handle);
    case Handle::middle:  // moves, see below
        break;
    case Handle::polygon_point:
    case Handle::lower_curve_point:
        return std::make_unique<MovingPoint>(handle);
    case Handle::arc_end:
        return std::make_unique<BendingText>(handle);
    case Handle::group_corner:
    case Handle::scaled_selection_corner:
        return std::make_unique<ScalingSelection>(handle);
    case Handle::work_area_corner:
        return begin_changing_work_area(handle.fixed);
    }
    return nullptr;
}

GesturePtr begin_dragging_handle(const Handle& handle)
{
    if (handle.role == Handle::middle)
        return begin_moving_selection(g_canvas.clicked);
    const auto click = [](POINT press) {
        if (g_open.selection.empty())  // at the corner of a work area
            canvas_click(press);
    };
    const auto begin = [=] { return begin_at_handle(handle); };
    return begin_drag_after_click(g_canvas.clicked, DragKind::fine, begin, click);
}
