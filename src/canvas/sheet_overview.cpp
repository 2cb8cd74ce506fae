#include "canvas/sheet_overview.h"

void view_draw_sheet_overview(HDC, POINT) {}
bool view_choose_label_at(POINT, POINT) { return false; }
