#pragma once
#include "ui.h"

#define id_step_10 220
#define id_step_20 250
#define id_step_50 200
#define id_grid_centred 10
#define id_set_up 1
#define id_grid_remove 9

#define id_card_centre 100

#define id_register_tabs 1224
#define id_numbers 1225
#define id_letters 1229
#define id_international 1230
#define id_without_marks 1231
#define id_not_shown 1232
#define id_shown 1226
#define id_register_printed 1227

#define id_area_none 110
#define id_first_area 100
#define id_area_delete 5

#define id_surface_preview 600
#define id_surface_width 100
#define id_surface_height 101
#define id_in_force 500

#define id_map 600
#define id_label_choice_all 102

#define id_horizontal 200
#define id_vertical 201
#define id_choose_color 123
#define id_from_top 308
#define id_from_left 305
#define id_help_line_length 306
#define id_centre 203
#define id_longest 204
#define id_printed 207
#define id_help_line_add 600
#define id_help_line_delete 601
#define id_select_all 603
#define id_change_group 602
#define id_wizard 666
#define id_help_line_presets 777
#define id_keep_as_preset 778

#define id_set_length 600
#define id_line_group_up 400
#define id_line_group_down 401
#define id_line_group_left 501
#define id_line_group_length 200
#define id_distance 100

#define id_help_line_number 100
