#include "canvas/label_picture.h"

#include <optional>

#include "canvas/canvas_state.h"
#include "canvas/view_aids.h"
#include "render/label_painter.h"
#include "support/gdi.h"

static void draw_label_with_marks(HDC dc)
{
    LabelMarks marks;
    marks.selection = g_open.selection;
    marks.scale_tool = g_canvas.tool.mode == ToolMode::scale_tool;
    marks.filling_in = g_canvas.filling_in;
    marks.draw_aids = view_draw_aids;
    draw_label(dc, g_open.scene(), marks);
}

static void draw_gesture(HDC dc)
{
    const SavedDc saved(dc);
    SetROP2(dc, R2_NOT);
    SelectObject(dc, GetStockObject(BLACK_PEN));
    SelectObject(dc, GetStockObject(NULL_BRUSH));
    g_canvas.gesture->draw(dc);
}

struct LabelPicture {
    LabelPicture(HDC like, const RECT& area) : area(area), dc(like, width_of(area), height_of(area))
    {
        SetViewportOrgEx(dc, -area.left, -area.top, nullptr);
        SetBrushOrgEx(dc, -area.left, -area.top, nullptr);  // hatching goes on from what is there
    }
    void copy_to(HDC target, const RECT& part) const
    {
        BitBlt(target, part.left, part.top, width_of(part), height_of(part), dc, part.left, part.top, SRCCOPY);
    }

    RECT area;  // of the canvas
    MemoryDc dc;
};
static std::optional<LabelPicture> kept;

void canvas_forget_label_picture() { kept.reset(); }

static RECT visible_area()
{
    RECT area, desk;
    GetClientRect(g_canvas.canvas, &area);
    GetClientRect(g_canvas.desk, &desk);
    MapWindowPoints(g_canvas.desk, g_canvas.canvas, reinterpret_cast<POINT*>(&desk), 2);
    IntersectRect(&area, &area, &desk);
    return area;
}

static const LabelPicture& kept_picture(HDC dc, const RECT& area)
{
    RECT together;
    if (kept && UnionRect(&together, &kept->area, &area) && EqualRect(&together, &kept->area))
        return *kept;
    const RECT visible = visible_area();
    UnionRect(&together, &area, &visible);
    draw_label_with_marks(kept.emplace(dc, together).dc);
    return *kept;
}

void canvas_paint_label(HDC dc, const RECT& area)
{
    const LabelPicture painted(dc, area);  // whole before it is shown: no flicker
    if (g_canvas.gesture) {
        kept_picture(dc, area).copy_to(painted.dc, area);
        draw_gesture(painted.dc);
    } else {
        canvas_forget_label_picture();
        draw_label_with_marks(painted.dc);
    }
    painted.copy_to(dc, area);
}
