#pragma once
#include <windows.h>

// The two scales on the desk beside the canvas, and on them marks that follow the pointer.

void view_draw_rulers(HDC desk);
// With a gesture under way its outline's first corner is marked in place of the pointer. Canvas pixels
void view_ruler_track(POINT pointer, const RECT* outline = nullptr);
void view_ruler_hide_marks();
