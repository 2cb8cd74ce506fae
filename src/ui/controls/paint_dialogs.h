#pragma once
#include "ui.h"

#define id_group 146
#define id_value_number 144
#define id_lowest 701
#define id_zero 702
#define id_highest 703
#define id_slider 145
#define id_value_preview 999

#define id_fit 1023

#define id_filters 100

#define id_90 1003
#define id_180 1002
#define id_270 1001
#define id_free 1004
#define id_rotate_angle 102
#define id_angle_slider 103
#define id_enlarge 104

#define id_new_width_group 1014
#define id_new_width 105
#define id_new_width_slider 106
#define id_new_height_group 1015
#define id_new_height 107
#define id_new_height_slider 108
#define id_keep_ratio 109

#define id_depth_1 121
#define id_depth_4 122
#define id_depth_8 123
#define id_depth_16 124
#define id_depth_24 125
#define id_depth_32 126
#define id_ditherings 134
#define id_no_dithering 135
#define id_floyd_steinberg 136
#define id_stucki 138
#define id_burkes 137
#define id_sierra 139
#define id_stevenson_arce 140
#define id_jarvis 141
#define id_ordered 142
#define id_resolution_tables 165
#define id_fixed_table 129
#define id_best_table 127
#define id_identical_table 132
#define id_orders 166
#define id_blue_first 130
#define id_red_first 131

#define id_palette_grid 258
#define id_red 260
#define id_green 261
#define id_blue 262
#define id_palette_swatch 263

#define id_combine_pictures 213
#define id_stretched 211
#define id_repeated 212
