#pragma once
#include "ui.h"

#define id_stretch_top 200
#define id_stretch_left 201
#define id_stretch_right 202
#define id_stretch_bottom 203

#define id_not_printed 100

#define id_width_label 300
#define id_height_label 301
#define id_size_apply 3

#define id_size_centred 900
#define id_centre_down 1031
#define id_centre_across 1032

#define id_picture_0 199
#define id_picture_90 200
#define id_picture_180 201
#define id_picture_270 202
#define id_orientation_upright 99

#define id_title 100
#define id_author 101
#define id_description_remark 105
#define id_file_name 102
#define id_created 103
#define id_today 104
#define id_print_date 300
#define id_print_file_name 301
#define id_header 500
#define id_footer 501

#define id_value 101
#define id_one_line 102
#define id_one_and_a_half_lines 103
#define id_two_lines 104
#define id_two_and_a_half_lines 105
#define id_three_lines 106
#define id_from_bottom 108

#define id_across 101
#define id_spacing_down 100
#define id_across_value 201
#define id_down_value 200
