#pragma once
#include "ui.h"

#define id_face 200
#define id_size_label 302
#define id_font_size 202
#define id_next 301
#define id_bold 104
#define id_italic 105
#define id_underlined 101
#define id_struck_out 102
#define id_outline 103
#define id_truetype_only 111
#define id_first_alignment 1027
#define id_align_bottom 1028
#define id_align_left 1029
#define id_align_right 1030
#define id_align_middle_down 1031
#define id_align_middle_across 1032
#define id_align_block_down 1033
#define id_align_block_across 1034
#define id_font_spacing 1035
#define id_font_color 113
#define id_font_transparent 445
#define id_no_background 305
#define id_font_back_color 116
#define id_font_back_color_button 125
#define id_font_next 304

#define id_text_spacing 100
#define id_justify 400

#define id_text_centred 100
#define id_kept_in_place 101

#define id_new_text_apply 300

#define id_line 101
#define id_aligned 401
#define id_below 500
#define id_first_place 600
#define id_position_apply 300

#define id_textbox_from_file 900
#define id_special_characters 901
#define id_first_vertical 200
#define id_first_horizontal 203
#define id_justified 206
#define id_no_back_color 300
#define id_textbox_back_color 115
#define id_textbox_back_color_button 124
#define id_no_text_back_color 305
#define id_text_back_color 116
#define id_text_back_color_button 125

#define id_characters 300

#define id_arc_text 500
#define id_upper 100
#define id_lower 101
#define id_upper_picture 1100
#define id_lower_picture 1101
#define id_first_angle 220
#define id_shown_angle 340
#define id_arc_radius 501
#define id_constant_radius 333

#define id_in_front 110
#define id_behind 111
#define id_append_number 300
#define id_to_roman 301
#define id_append_apply 9

#define id_first_style 101
#define id_last_style 104

#define id_outer_circle 200
#define id_outer_text_label 102
#define id_outer_text 100
#define id_outer_radius_label 103
#define id_outer_radius 501
#define id_outer_font_label 124
#define id_outer_font 1235
#define id_outer_constant_radius 301
#define id_outer_centred 351
#define id_outer_upper 1000
#define id_outer_lower 1001
#define id_outer_upper_picture 1100
#define id_outer_lower_picture 1101
#define id_inner_circle 201
#define id_inner_text_label 104
#define id_inner_text 101
#define id_inner_radius_label 105
#define id_inner_radius 500
#define id_inner_font_label 123
#define id_inner_font 1234
#define id_inner_constant_radius 300
#define id_inner_centred 350
#define id_inner_upper 2000
#define id_inner_lower 2001
#define id_inner_upper_picture 2100
#define id_inner_lower_picture 2101

#define id_char_color_save 4
#define id_char_color_apply 3
