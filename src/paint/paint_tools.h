#pragma once
#include <windows.h>

#include <vector>

#include "kits/imaging/region.h"

// What the mouse does in the picture editor, the same in all its windows.
enum class PaintTool {
    none,
    points,
    line,
    rectangle,
    ellipse,
    pipette,
    select_rectangle,
    select_ellipse,
    select_freehand,
};

struct PaintTools {
    PaintTool tool = PaintTool::none;
    COLORREF color = RGB(0, 0, 0);
    int line_width_px = 1;  // 0 = as thin as the device can
};
inline PaintTools g_paint_tools;

constexpr bool draws(PaintTool tool) { return tool >= PaintTool::points && tool <= PaintTool::ellipse; }
constexpr bool selects(PaintTool tool) { return tool >= PaintTool::select_rectangle; }

// The way of the mouse while its button is held, in pixels of the picture: all of it for what is drawn freehand, else
// its first and last one.
struct Stroke {
    PaintTool tool = PaintTool::none;
    std::vector<POINT> pixels;

    void go_to(POINT pixel);
    POINT distance() const;  // from its first to its last one
    RECT box() const;        // with the width of the line
};
void pic_draw_stroke(HDC dc, const Stroke& stroke);  // a pixel a unit, with pen and brush of the device context
void pic_draw_stroke_in_color(HDC dc, const Stroke& stroke);
Dib pic_add_stroke(const Dib& dib, const Stroke& stroke);  // in its colour, also where the picture had others
Region pic_selection_of(const Stroke& stroke);             // none for a click
