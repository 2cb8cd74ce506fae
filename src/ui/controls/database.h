#pragma once
#include "ui.h"

#define id_count_label 204
#define id_copy_count 100

#define id_create 1044

#define id_database_tables 100
#define id_names_in_first_row 200
#define id_heading_row 201

#define id_field_name 100
#define id_field_type 101
#define id_field_length 102
#define id_new_table_add 300
#define id_new_table_change 303
#define id_new_table_delete 301
#define id_delete_all 302
#define id_new_table_grid 104
#define id_small_cells 600
#define id_large_cells 601

#define id_path 222
#define id_table_add 1001
#define id_table_delete 1002

#define id_present_fields 500

#define id_first_record 200
#define id_previous_record 201
#define id_record_number 300
#define id_next_record 202
#define id_last_record 203
#define id_new 1000
#define id_record_delete 999
#define id_record_close 444

#define id_searched_fields 100
#define id_record_search_text 300
#define id_record_search_next 121
#define id_record_search_previous 122

#define id_found_records_edit 100
#define id_found_records_save 3
#define id_found_records_take 4

#define id_values 101

#define id_field_list 101
#define id_fields_left 210
#define id_fields_right 211
#define id_fields_centre 212
#define id_pair 213
#define id_unpair 214
#define id_fill_frame 215
#define id_keep_proportions 216
#define id_picture_hint 405
#define id_barcode_hint 406

#define id_picture_field_path 900
#define id_picture_field_load 100
#define id_video 101
#define id_picture_field_scan 102
#define id_picture_field_edit 104

#define id_summary 101
