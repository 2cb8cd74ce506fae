#pragma once
#include <windows.h>

#include <cstdlib>
#include <functional>
#include <memory>
#include <optional>

enum class ReleasedOver { desk, sheet_panel, other_window };

// What the mouse does between press and release. A gesture begins when it is made, keeps all that it needs itself and
// changes the document only when it finishes. One that is dropped (the window loses the mouse, another button or
// command comes) leaves everything as it was. Points are canvas pixels and lie on the canvas.
class Gesture {
public:
    virtual ~Gesture() = default;
    virtual void move(POINT pointer) = 0;

    // Its outline over the label. A pen and no brush are selected, and drawing inverts.
    virtual void draw(HDC dc) const = 0;
    virtual std::optional<RECT> outline() const { return std::nullopt; }  // whose first corner the rulers show

    // The button came up where the pointer last was. False: it goes on without a button and gets the next press too, as
    // a polygon does from click to click.
    virtual bool finish() = 0;
    virtual void press_again(POINT) {}
    virtual bool take_press_back() { return false; }  // the last one of several; false: it has but one
    // ...beside the canvas. False: it is dropped with a beep.
    virtual bool finish_over(ReleasedOver) { return false; }

    virtual const char* cursor() const { return nullptr; }  // none = that with which it began
};
using GesturePtr = std::unique_ptr<Gesture>;

// The hand jerks when it clicks: a few pixels in a moment are no drag. A clear distance is one, however quick.
struct Press {
    POINT at;
    DWORD since = GetTickCount();

    bool is_far_from(POINT pointer) const
    {
        constexpr int jerk_px = 4;
        return std::abs(pointer.x - at.x) > jerk_px || std::abs(pointer.y - at.y) > jerk_px;
    }
    bool is_drag_to(POINT pointer) const
    {
        constexpr DWORD click_ms = 300;
        return is_far_from(pointer) || GetTickCount() - since > click_ms;
    }
};

// For a press that has done already what a click does, but for `click`: the gesture begins when it becomes a drag. It
// may refuse to.
GesturePtr begin_drag_after_click(POINT press, std::function<GesturePtr()> begin, void (*click)() = nullptr);
