#pragma once
#include <windows.h>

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
    virtual bool has_several_presses() const { return false; }
    virtual void press_again(POINT) {}
    virtual void take_press_back() {}  // the last one of several
    // ...beside the canvas. False: it is dropped with a beep.
    virtual bool finish_over(ReleasedOver) { return false; }

    virtual const char* cursor() const { return nullptr; }  // none = that with which it began
};
using GesturePtr = std::unique_ptr<Gesture>;

// For a press that has done already what a click does, but for `click`: the gesture begins when it becomes a drag. It
// may refuse to. Who presses long without going anywhere still clicks, but for a drag that is `fine`: it follows the
// mouse by single pixels then.
enum class DragKind { coarse, fine };
GesturePtr begin_drag_after_click(POINT press, DragKind kind, std::function<GesturePtr()> begin,
                                  void (*click)(POINT press) = nullptr);
