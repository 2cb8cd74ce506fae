#include "media/crop_frame.h"

#include <algorithm>
#include <cstdlib>

// -1 near the lower value, 1 near the upper one
static int near_end(LONG low, LONG high, LONG value, int reach)
{
    return std::abs(value - high) <= reach ? 1 : std::abs(value - low) <= reach ? -1 : 0;
}

std::optional<CropGrip> crop_grip_at(const RECT& frame, POINT mouse)
{
    constexpr int line_reach = 2, corner_reach = 9;
    const RECT reached = {frame.left - line_reach, frame.top - line_reach, frame.right + line_reach + 1,
                          frame.bottom + line_reach + 1};
    if (!PtInRect(&reached, mouse))
        return std::nullopt;
    const CropGrip edges = {near_end(frame.left, frame.right, mouse.x, line_reach),
                            near_end(frame.top, frame.bottom, mouse.y, line_reach)};
    if (edges.moves())
        return edges;
    return CropGrip{edges.x ? edges.x : near_end(frame.left, frame.right, mouse.x, corner_reach),
                    edges.y ? edges.y : near_end(frame.top, frame.bottom, mouse.y, corner_reach)};
}

static void drag_edge(LONG& low, LONG& high, int edge, LONG way, LONG room)
{
    if (edge < 0)
        low = std::max<LONG>(std::min(low + way, high - smallest_crop), 0);
    else if (edge > 0)
        high = std::min(std::max(high + way, low + smallest_crop), room);
}

RECT crop_dragged(const RECT& frame, CropGrip grip, SIZE way, SIZE room)
{
    RECT dragged = frame;
    if (grip.moves()) {
        OffsetRect(&dragged, std::max(std::min(way.cx, room.cx - frame.right), -frame.left),
                   std::max(std::min(way.cy, room.cy - frame.bottom), -frame.top));
        return dragged;
    }
    drag_edge(dragged.left, dragged.right, grip.x, way.cx, room.cx);
    drag_edge(dragged.top, dragged.bottom, grip.y, way.cy, room.cy);
    return dragged;
}

static void fit(LONG& low, LONG& high, LONG room)
{
    if (high <= room)
        return;
    if (room - 2 * low < smallest_crop)
        low = 0;
    high = room - low;
}

RECT crop_fitted(const RECT& frame, SIZE room)
{
    RECT fitted = frame;
    fit(fitted.left, fitted.right, room.cx);
    fit(fitted.top, fitted.bottom, room.cy);
    return fitted;
}
