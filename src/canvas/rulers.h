#pragma once
#include <windows.h>

#include <vector>

#include "support/measure.h"

// The two scales on the desk beside the canvas, and on them marks that follow the pointer.

void view_draw_rulers(HDC desk);
// With a gesture under way its outline's first corner is marked in place of the pointer. Canvas pixels
void view_ruler_track(POINT pointer, const RECT* outline = nullptr);
void view_ruler_hide_marks();

struct RulerTick {
    int at_px;  // from the label's edge
    int length_px;
    int number;  // of the centimetre or inch, -1 = none is written
};
std::vector<RulerTick> view_ruler_ticks(MeasureUnit unit, double zoom, int label_px);
