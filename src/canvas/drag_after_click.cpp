#include <utility>

#include "canvas/gesture.h"
#include "support/mouse.h"

class DragAfterClick : public Gesture {
public:
    DragAfterClick(POINT press, DragKind kind, std::function<GesturePtr()> begin, void (*click)(POINT))
        : press_{press}, kind_(kind), begin_(std::move(begin)), click_(click)
    {
    }

    void move(POINT pointer) override
    {
        if (begin_ && (kind_ == DragKind::fine ? press_.is_drag_to(pointer)
                                               : press_.is_far_from(pointer) && !press_.is_slip_to(pointer)))
            drag_ = std::exchange(begin_, nullptr)();
        if (drag_)
            drag_->move(pointer);
    }
    void draw(HDC dc) const override
    {
        if (drag_)
            drag_->draw(dc);
    }
    std::optional<RECT> outline() const override { return drag_ ? drag_->outline() : std::nullopt; }
    bool finish() override
    {
        if (begin_ && click_)
            click_(press_.at);
        return !drag_ || drag_->finish();
    }
    bool finish_over(ReleasedOver window) override { return !drag_ || drag_->finish_over(window); }
    const char* cursor() const override { return drag_ ? drag_->cursor() : nullptr; }

private:
    Press press_;
    DragKind kind_;
    std::function<GesturePtr()> begin_;  // none: it has begun
    void (*click_)(POINT);
    GesturePtr drag_;
};

GesturePtr begin_drag_after_click(POINT press, DragKind kind, std::function<GesturePtr()> begin, void (*click)(POINT))
{
    return std::make_unique<DragAfterClick>(press, kind, std::move(begin), click);
}
