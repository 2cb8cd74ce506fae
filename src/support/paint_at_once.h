#pragma once
#include "support/gdi.h"

// Between BeginPaint and EndPaint, too, but what is drawn is seen only when all of it is there: nothing flickers.
class PaintAtOnce {
public:
    explicit PaintAtOnce(HWND window)
        : screen_(window), area_(client_area(window)), picture_(screen_, area_.right, area_.bottom)
    {
        const RECT& changed = screen_.area();
        IntersectClipRect(picture_, changed.left, changed.top, changed.right, changed.bottom);
    }
    ~PaintAtOnce()
    {
        const RECT& changed = screen_.area();
        BitBlt(screen_, changed.left, changed.top, width_of(changed), height_of(changed), picture_, changed.left,
               changed.top, SRCCOPY);
    }
    PaintAtOnce(const PaintAtOnce&) = delete;
    PaintAtOnce& operator=(const PaintAtOnce&) = delete;
    operator HDC() const { return picture_; }
    const RECT& area() const { return area_; }  // all of the window

private:
    static RECT client_area(HWND window)
    {
        RECT area;
        GetClientRect(window, &area);
        return area;
    }

    PaintDc screen_;
    RECT area_;
    MemoryDc picture_;
};
