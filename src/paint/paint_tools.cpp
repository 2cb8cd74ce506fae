#include "paint/paint_tools.h"

#include "kits/imaging/dib_transform.h"
#include "paint/edit_picture.h"

void Stroke::go_to(POINT pixel)
{
    const bool freehand = tool == PaintTool::points || tool == PaintTool::select_freehand;
    if (!freehand)
        pixels.resize(1);
    const POINT last = pixels.back();
    if (pixel.x != last.x || pixel.y != last.y)
        pixels.push_back(pixel);
}

POINT Stroke::distance() const { return {pixels.back().x - pixels.front().x, pixels.back().y - pixels.front().y}; }

// Both corners belong to it.
static RECT box_with(POINT first, POINT second)
{
    RECT box = box_between(first, second);
    box.right++, box.bottom++;
    return box;
}

RECT Stroke::box() const
{
    RECT box = {};
    for (POINT pixel : pixels) {
        const RECT place = box_with(pixel, pixel);
        UnionRect(&box, &box, &place);
    }
    if (draws(tool))
        InflateRect(&box, g_paint_tools.line_width_px, g_paint_tools.line_width_px);
    return box;
}

void pic_draw_stroke(HDC dc, const Stroke& stroke)
{
    const RECT box = box_with(stroke.pixels.front(), stroke.pixels.back());
    switch (stroke.tool) {
    case PaintTool::rectangle:
    case PaintTool::select_rectangle:
        Rectangle(dc, box.left, box.top, box.right, box.bottom);
        break;
    case PaintTool::ellipse:
    case PaintTool::select_ellipse:
        Ellipse(dc, box.left, box.top, box.right, box.bottom);
        break;
    default:
        Polyline(dc, stroke.pixels.data(), static_cast<int>(stroke.pixels.size()));
        // Lines end before their last pixel, which is all that a click draws.
        MoveToEx(dc, stroke.pixels.back().x, stroke.pixels.back().y, nullptr);
        LineTo(dc, stroke.pixels.back().x + 1, stroke.pixels.back().y);
        break;
    }
}

void pic_draw_stroke_in_color(HDC dc, const Stroke& stroke)
{
    const UniquePen pen(CreatePen(PS_SOLID, g_paint_tools.line_width_px, g_paint_tools.color));
    const Selected with_pen(dc, pen.get()), not_filled(dc, GetStockObject(NULL_BRUSH));
    pic_draw_stroke(dc, stroke);
}

Dib pic_add_stroke(const Dib& dib, const Stroke& stroke)
{
    return pic_draw_on_dib(pic_with_room_for(dib, g_paint_tools.color),
                           [&stroke](HDC dc) { pic_draw_stroke_in_color(dc, stroke); });
}

Region pic_selection_of(const Stroke& stroke)
{
    if (stroke.pixels.size() < 2)
        return {};
    const RECT box = box_with(stroke.pixels.front(), stroke.pixels.back());
    switch (stroke.tool) {
    case PaintTool::select_rectangle:
        return Region::rectangle(box);
    case PaintTool::select_ellipse:
        return Region::ellipse({box.left, box.top, box.right + 1, box.bottom + 1});  // GDI leaves out one more
    default:
        return Region::polygon(stroke.pixels);
    }
}
