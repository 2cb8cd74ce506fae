#pragma once
// Numbers of the controls that the code speaks to, for it and for the .rc files. A name has one number in all
// dialogs. First those that several .rc files have, then those of ui.rc; each other has a header of its own.

#define id_add 103
#define id_all 333
#define id_banner 555
#define id_choose 100
#define id_chosen 1173
#define id_chosen_records_back_side 131
#define id_chosen_records_copies 130
#define id_chosen_records_preview 12345
#define id_chosen_records_save 140
#define id_color 114
#define id_color_button 123
#define id_database 222
#define id_files 1172
#define id_filter 102
#define id_first 100
#define id_first_direction 500
#define id_folder 900
#define id_formats 1172
#define id_from_label 600
#define id_gradient 444
#define id_gradient_preview 114
#define id_gradient_to 112
#define id_grid 101
#define id_height 201
#define id_help 1038
#define id_inch 402
#define id_kind 333
#define id_label 500
#define id_larger_surface 900
#define id_last 103
#define id_left 202
#define id_list 1172
#define id_mm 401
#define id_movie 2038
#define id_names 101
#define id_new_name 100
#define id_pixel 400
#define id_presets 100
#define id_print_area 200
#define id_printer 1139
#define id_printer_copies 1154
#define id_progress 1111
#define id_records 1172
#define id_records_first_field 102
#define id_save 333
#define id_search 120
#define id_standard 399
#define id_step 101
#define id_table 101
#define id_text 100
#define id_to_button 124
#define id_to_label 601
#define id_top 203
#define id_whole_sheet 901
#define id_width 200
#define id_x 101
#define id_y 102

#define id_yes 101
#define id_no 102

#define id_cancel 103

#define id_notice 1163

#define id_movies_folder 300
#define id_movies_browse 200

#define id_what 300
#define id_done 100
#define id_of 101
#define id_total 102
#define id_bar 1111
