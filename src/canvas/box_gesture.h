#pragma once
#include "canvas/gesture.h"
#include "picture/shapes.h"
#include "support/mouse.h"

// A press and a drag make a box between two corners, or a line. What happens with it is the action.
class BoxGesture : public Gesture {
public:
    using Action = void (*)(POINT start, POINT end);
    BoxGesture(POINT press, Action action, int form = form_rectangle)
        : start_(press), end_(press), form_(form), press_{press}, action_(action)
    {
    }

    void move(POINT pointer) override;
    void draw(HDC dc) const override;
    std::optional<RECT> outline() const override { return RECT{start_.x, start_.y, end_.x, end_.y}; }
    bool finish() override;  // a click draws nothing: it beeps, and does what it does without a tool
    // Who fills the label lets go a little beside it: the box ends at the edge then.
    bool finish_over(ReleasedOver window) override { return window != ReleasedOver::other_window && finish(); }

protected:
    POINT start_, end_;

private:
    int form_;
    Press press_;
    Action action_;
};
