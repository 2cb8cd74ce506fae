#pragma once
#include <windows.h>

// The label and over it the outline of the gesture under way. While a gesture runs the label is painted only once and
// then kept, so that the outline follows the pointer however much lies on the label.
void canvas_paint_label(HDC dc, const RECT& area);
void canvas_forget_label_picture();  // something on the label changes
