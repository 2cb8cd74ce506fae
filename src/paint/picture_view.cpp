#include "paint/picture_view.h"

#include <algorithm>

static int floor_div(LONGLONG value, int divisor) { return static_cast<int>(value / divisor - (value % divisor < 0)); }

SIZE PictureView::zoomed() const
{
    return {std::max(MulDiv(picture.cx, zoom, 100), 1), std::max(MulDiv(picture.cy, zoom, 100), 1)};
}

RECT PictureView::place() const
{
    const SIZE size = zoomed();
    return {-scroll.x, -scroll.y, size.cx - scroll.x, size.cy - scroll.y};
}

POINT PictureView::pixel_at(POINT point) const
{
    const SIZE size = zoomed();
    return {floor_div(LONGLONG{point.x + scroll.x} * picture.cx, size.cx),
            floor_div(LONGLONG{point.y + scroll.y} * picture.cy, size.cy)};
}

RECT PictureView::place_of(const RECT& pixels) const
{
    const SIZE size = zoomed();
    return {MulDiv(pixels.left, size.cx, picture.cx) - scroll.x, MulDiv(pixels.top, size.cy, picture.cy) - scroll.y,
            MulDiv(pixels.right, size.cx, picture.cx) - scroll.x,
            MulDiv(pixels.bottom, size.cy, picture.cy) - scroll.y};
}

int pic_fitting_zoom(SIZE picture, SIZE window)
{
    const int fitting = std::min(window.cx * 100 / picture.cx, window.cy * 100 / picture.cy);
    return std::clamp(fitting, 1, 100);
}

void pic_lay_out(PictureView& view, SIZE room)
{
    const SIZE size = view.zoomed();
    const int bar_width = GetSystemMetrics(SM_CXVSCROLL), bar_height = GetSystemMetrics(SM_CYHSCROLL);
    // Each bar takes room that may make the other one necessary.
    bool across = size.cx > room.cx;
    const bool down = size.cy > room.cy - (across ? bar_height : 0);
    across = size.cx > room.cx - (down ? bar_width : 0);
    view.window = {std::max<LONG>(room.cx - (down ? bar_width : 0), 0),
                   std::max<LONG>(room.cy - (across ? bar_height : 0), 0)};
    view.scroll_end = {across ? size.cx - view.window.cx : 0, down ? size.cy - view.window.cy : 0};
    view.scroll = {std::clamp<LONG>(view.scroll.x, 0, view.scroll_end.x),
                   std::clamp<LONG>(view.scroll.y, 0, view.scroll_end.y)};
}

void pic_set_zoom(PictureView& view, int percent, SIZE room)
{
    const SIZE before = view.zoomed();
    const POINT middle = {view.window.cx / 2, view.window.cy / 2};
    const POINT at = {view.scroll.x + middle.x, view.scroll.y + middle.y};
    view.zoom = percent;
    const SIZE size = view.zoomed();
    view.scroll = {MulDiv(at.x, size.cx, before.cx) - middle.x, MulDiv(at.y, size.cy, before.cy) - middle.y};
    pic_lay_out(view, room);
}
