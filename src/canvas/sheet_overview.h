#pragma once
#include <windows.h>

// The map of the whole sheet in the panel beside the desk.

void view_draw_sheet_overview(HDC panel, POINT origin);

// The label position or part of a multi-part label at a point of the panel becomes the one being edited. False: there
// is none.
bool view_choose_label_at(POINT origin, POINT point);
