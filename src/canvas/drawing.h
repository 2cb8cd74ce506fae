#pragma once
#include <windows.h>

#include <vector>

#include "doc/element_record.h"

// What is drawn with the mouse becomes part of the label. Points are canvas pixels; the tool that is
// armed gives the look.

void canvas_draw_shape(POINT start, POINT end);
void canvas_draw_preset(POINT start, POINT end);
void canvas_draw_polygon(const std::vector<POINT>& points);
void canvas_finish_clicked_polygon(const std::vector<POINT>& points);           // it may cut out a picture
ElementRecord canvas_with_line_end(ElementRecord shape, int end, POINT place);  // and on its help line
void canvas_set_line_end(int shape, int end, POINT place);

void canvas_add_work_area(POINT start, POINT end);
void canvas_change_work_area(POINT start, POINT end);  // the current one

void canvas_frame_text_box(POINT start, POINT end);  // its dialog follows
void canvas_crop_picture(POINT start, POINT end);
void canvas_place_import(POINT start, POINT end);

void canvas_leave_drawing(POINT click);  // that drew nothing: beeps, and does what it does without a tool
