#include <cmath>
#include <numbers>

#include "canvas/canvas_state.h"
#include "canvas/gestures.h"
#include "canvas/label_change.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/turning.h"
#include "support/measure.h"

// Turns an element so that its upper side faces the pointer.
class Rotating : public Gesture {
public:
    Rotating(int element, Pivot pivot, POINT press) : element_(element), pivot_(pivot)
    {
        const int angle = geo_add_orientation(g_open.view, record().angle);
        const auto corners = geo_get_rotation_outline(g_open.scene(), record(), angle, pivot);
        const POINT middle = {(corners[0].x + corners[3].x) / 2, (corners[0].y + corners[3].y) / 2};
        fixed_ = pivot == Pivot::start ? corners[0] : pivot == Pivot::far_corner ? corners[3] : middle;
        Rotating::move(press);
    }

    void move(POINT pointer) override
    {
        pointer_ = pointer;
        const double direction = std::atan2(fixed_.x - pointer.x, fixed_.y - pointer.y) * 180 / std::numbers::pi;
        angle_ = geo_possible_angle(g_open.document, record(), cut(direction + 360) % 360);
    }
    void draw(HDC dc) const override
    {
        MoveToEx(dc, fixed_.x, fixed_.y, nullptr);
        LineTo(dc, pointer_.x, pointer_.y);
        draw_rotation_outline(dc, g_open.scene(), record(), angle_, pivot_);
    }
    bool finish() override
    {
        g_canvas.tool = {ToolMode::select};
        ElementRecord turned = record();
        if (!geo_turn_element(g_open.scene(), turned, angle_, pivot_)) {
            MessageBeep(0);
            return true;
        }
        change_label([&](Document& document) { document.elements()[element_] = std::move(turned); });
        return true;
    }
    bool finish_over(ReleasedOver window) override { return window == ReleasedOver::desk && finish(); }

private:
    const ElementRecord& record() const { return g_open.document.elements()[element_]; }

    int element_;
    Pivot pivot_;
    POINT fixed_, pointer_ = {};
    int angle_ = 0;
};

GesturePtr begin_rotation(Pivot pivot, POINT press)
{
    const int element = g_open.selection.empty() ? -1 : g_open.selection.front();
    if (element < 0 || g_open.document.elements()[element].kind == ElementKind::shape ||
        g_open.document.elements()[element].has_state(state_locked | state_background)) {
        g_canvas.tool = {ToolMode::select};
        return nullptr;
    }
    return std::make_unique<Rotating>(element, pivot, press);
}
