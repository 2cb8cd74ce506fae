#pragma once
#include <windows.h>

// What lies behind the label and the overview of the sheet: the program's picture when the user wants it, else plain
void canvas_paint_backdrop(HDC dc, const RECT& area);
bool canvas_has_backdrop();  // the picture is there
