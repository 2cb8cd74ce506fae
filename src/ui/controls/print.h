#pragma once
#include "ui.h"

#define id_sheet 125
#define id_print_all 1102
#define id_empty_place 1106
#define id_same_numbers 1107
#define id_whole_sheets 1108
#define id_whole_sheets_of_several 1109
#define id_some_of_several 1110
#define id_full_sheets 1111
#define id_lacks_fields 1112
#define id_filled_in 335
#define id_guides 334
#define id_adjust_printer 1104
#define id_adjust_format 1103
#define id_printer_check_sheet 1026
#define id_info 888
#define id_readout 9999

#define id_feed_frame 124
#define id_feed_turn 123
#define id_feed_left 127
#define id_feed_middle 129
#define id_feed_right 128
#define id_paper_of_printer 336

#define id_first_label 310
#define id_part_label 213
#define id_run_part 200
#define id_series_start 1110
#define id_adjust_back 1105
#define id_back_offset 8888

#define id_part_first 500
#define id_part_count 501
#define id_part_labels 300
#define id_part_sheets 301
#define id_part_next 333
#define id_part_as_before 302

#define id_back_side_format 101
#define id_folder_button 200
#define id_data_button 201
#define id_back_side_none 202

#define id_cut_marks 333

#define id_preview_print 9
#define id_preview_zoom 123
#define id_preview_previous 201
#define id_page 300
#define id_preview_next 200
#define id_misfits 301
#define id_more_places 302

#define id_test_sheet 111
#define id_control_sheet 112
#define id_test_picture 113

#define id_never_again 111

#define id_feed_x 444
#define id_shift_left 400
#define id_shift_right 401
#define id_feed_y 333
#define id_shift_up 300
#define id_shift_down 301
#define id_feed_check_sheet 100
#define id_reset 200

#define id_new_job_name 100
#define id_new_job_date 101
#define id_new_job_user 102
#define id_new_job_remark 103

#define id_composition_format 101
#define id_change_format 100

#define id_composition_folder 100
#define id_composition_data_folder 105
#define id_shown_folder 900
#define id_filter_text 300
#define id_composition_remove 104
#define id_back_side 106

#define id_job_copies 100
#define id_job_mark_all 200
#define id_job_preview 999

#define id_replace 400
#define id_search_label 700
#define id_job_search 800
#define id_replacement_label 701
#define id_replacement 801

#define id_jobs 100
#define id_job_date 305
#define id_job_user 306
#define id_job_remark 307
#define id_job_delete 3

#define id_label_file 309
#define id_job_table 308

#define id_new_are_missing 309
