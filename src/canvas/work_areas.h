#pragma once
#include <windows.h>

// Work areas confine editing to a part of the label.
bool canvas_point_in_work_area(POINT point);  // canvas pixels; true without one in force
