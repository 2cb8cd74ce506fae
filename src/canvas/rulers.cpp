#include "canvas/rulers.h"

void view_draw_rulers(HDC) {}
void view_ruler_track(POINT, const RECT*) {}
void view_ruler_hide_marks() {}
