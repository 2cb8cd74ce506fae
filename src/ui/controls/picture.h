#pragma once
#include "ui.h"

#define id_first_bar 10
#define id_color_first_field 20
#define id_first_button 600
#define id_swatch 111
#define id_system_colors 3

#define id_preview 2000
#define id_picture_file_with_preview 1122
#define id_picture_file_info 3001
#define id_picture_file_transparent 9100
#define id_picture_file_swatch 9111
#define id_picture_file_color 9123

#define id_freehand 299
#define id_form_line 300
#define id_form_ellipse 301
#define id_form_circle 304
#define id_form_rectangle 302
#define id_form_square 305
#define id_form_rounded_rectangle 303
#define id_corner 403
#define id_line_horizontal 3000
#define id_line_vertical 3001
#define id_line_free 1410
#define id_pen_width 104
#define id_pen_style_label 203
#define id_pen_style 106
#define id_frame_label 204
#define id_shape_frame 113
#define id_frame_button 125
#define id_filled 333
#define id_content_label 202
#define id_content 111
#define id_content_button 123

#define id_polygons 999
#define id_with_handles 334

#define id_background_color 111
#define id_background_none 222
#define id_background_printed 300

#define id_choose_picture 333

#define id_one_color_transparent 100

#define id_scanner_choose 139
#define id_scanner_scan 140
