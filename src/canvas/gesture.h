#pragma once
#include <windows.h>

#include <optional>

// What the mouse does between press and release. A gesture begins when it is made, keeps all that it needs itself and
// changes the document only when it finishes. One that is dropped (the window loses the mouse, another command comes)
// leaves everything as it was. Points are canvas pixels.
class Gesture {
public:
    virtual ~Gesture() = default;
    virtual void move(POINT pointer) = 0;

    // Its outline over the label. Pen and brush are selected, and drawing inverts.
    virtual void draw(HDC dc) const = 0;

    // The box whose first corner the rulers show
    virtual std::optional<RECT> outline() const { return std::nullopt; }

    // The button came up. False: the gesture goes on, as a polygon does from click to click.
    virtual bool finish() = 0;

    // Where the button may come up besides the canvas: over the desk a resize ends at the label's edge. Others are
    // dropped with a beep.
    virtual bool finishes_over_desk() const { return false; }
    virtual bool finishes_over_sheet_panel() const { return false; }

    virtual const char* cursor() const { return nullptr; }  // none = that of handle or tool mode
};
