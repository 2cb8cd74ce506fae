#pragma once
#include <windows.h>

#include "doc/document.h"

// Work areas confine editing to a part of the label. A sheet has up to ten, and each of its labels uses one of them.
bool canvas_point_in_work_area(POINT point);  // canvas pixels; true without one in force

// An enlarged work surface reaches beyond the label, so that elements can stick out of it for printing to its very
// edge. Everything on the sheet moves along with the labels. Their own area becomes a work area, in force if wanted.
// The margins are label units, both sides together.
void canvas_set_work_surface_margins(Document& document, double x, double y, bool in_force);

void canvas_show_work_area_size_dialog(HWND owner);
void canvas_show_work_area_activation_dialog(HWND owner);
void canvas_show_enlarge_work_surface_dialog(HWND owner);
