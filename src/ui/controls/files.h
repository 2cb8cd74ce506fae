#pragma once
#include "ui.h"

#define id_manager_data_folder 9999
#define id_folders 305
#define id_manager_first 300
#define id_manager_last 301
#define id_sorted 302
#define id_delete_folder 509
#define id_manager_files 405
#define id_manager_open 602
#define id_open_for_label 610
#define id_delete_file 609
#define id_manager_with_preview 123
#define id_manager_preview 124
#define id_other_dialog 777

#define id_new_folder 501
#define id_manager_name 900
#define id_manager_save 702
#define id_save_selection 606
#define id_other_save_dialog 666

#define id_new_folder_name 101

#define id_selection_preview 202
#define id_selection_name 101

#define id_label_file_preview 2041
#define id_label_file_with_preview 2039
#define id_label_of_sheet 2040

#define id_chosen_field 101

#define id_file_search_folder 1193
#define id_file_search_text 1182
#define id_match_case 1233
#define id_file_search_kind 1185
#define id_start_file_search 200
#define id_all_files 1203
#define id_any_format 1199
#define id_category 1217
#define id_current_format 1198
#define id_category_picture 1208
#define id_as_list 1051
#define id_as_report 1052
#define id_results 1172
#define id_show_labels 201
#define id_found_labels 101
#define id_file_search_mark_all 1200
#define id_file_search_copies 1192
#define id_file_search_change 1190

#define id_search_change_from 1218
#define id_search_change_to 1219
#define id_search_change_kind 1222
#define id_search_change_new_name 1220

#define id_replace_choose_folder 200
#define id_replace_folder 1193
#define id_with_subfolders 999
#define id_replace_from 100
#define id_replace_search 300
#define id_replace_mark_all 400
#define id_replace_to 101
#define id_replace_change 500

#define id_replace_part 554

#define id_format_change_choose_target 500
#define id_choose_format 100

#define id_choose_folder 100

#define id_choose_managed 105
#define id_format_change_text 300
#define id_choose_managed_target 505
#define id_target 901
#define id_append 200
#define id_format_change_suffix 800

#define id_found 1172
#define id_copy_text 300
#define id_copy_remove 104
#define id_copy_size 999
#define id_copy_choose_target 107
#define id_start_copy 109

#define id_name_tool_path 100
#define id_pattern 300
#define id_name_tool_up 200
#define id_name_tool_files 101
#define id_drives 102
#define id_name_tool_tree 301
#define id_with_pictures 203
#define id_put_checked 201
#define id_put_all 202
#define id_name_tool_choose_folder 400
