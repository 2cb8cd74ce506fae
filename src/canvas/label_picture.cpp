#include "canvas/label_picture.h"

#include <cstdlib>
#include <optional>

#include "canvas/canvas_state.h"
#include "canvas/view_aids.h"
#include "geometry/element_box.h"
#include "render/label_painter.h"
#include "support/gdi.h"
#include "text/text_metrics.h"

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

static bool looks_like(COLORREF a, COLORREF b)  // as white does on yellow: the eye hardly notices blue
{
    constexpr double hardly = 32;
    return 0.3 * std::abs(GetRValue(a) - GetRValue(b)) + 0.59 * std::abs(GetGValue(a) - GetGValue(b)) +
               0.11 * std::abs(GetBValue(a) - GetBValue(b)) <
           hardly;
}

void canvas_keep_visible(ElementRecord& text)
{
    if (text.has_state(state_opaque_text) || text.has_style(style_gradient))
        return;
    ElementRecord letter = text;  // a small one: the user may choose others, and begins where he wants to see them
    letter.text = "n";
    letter.set_letter_height(text_font_height(6));
    const RECT box = geo_get_element_view_box(g_open.scene(), letter);
    const LabelPicture ground(WindowDc(g_canvas.canvas), box);
    Document without_texts = g_open.document;  // large letters are no ground: the new text moves off them
    std::erase_if(without_texts.elements(), &ElementRecord::has_font);
    draw_label(ground.dc, {without_texts, g_open.view});
    constexpr int steps = 8;
    int hidden = 0;
    for (int place = 0; place < steps * steps; ++place)
        hidden += looks_like(text.color, GetPixel(ground.dc, box.left + width_of(box) * (place % steps) / steps,
                                                  box.top + height_of(box) * (place / steps) / steps));
    if (hidden > steps * steps * 3 / 4)  // other letters and lines there hide none
        text.color = GetGValue(text.color) < 128 ? RGB(255, 255, 255) : RGB(0, 0, 0);
}
