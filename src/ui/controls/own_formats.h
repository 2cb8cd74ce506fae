#pragma once
#include "formats.h"

#define id_own_format_brand 710
#define id_own_format_article_number 711
#define id_own_format_description 712
#define id_own_sheet_width_label 601
#define id_own_sheet_width 301
#define id_own_sheet_height_label 602
#define id_own_sheet_height 302
#define id_own_left_offset 303
#define id_own_top_offset 304
#define id_own_columns 305
#define id_own_rows 306
#define id_own_label_width 307
#define id_own_label_height 308
#define id_own_gap_x 309
#define id_own_gap_y 310
#define id_round 311
#define id_ring 312
#define id_own_inner_diameter 313
#define id_fault 9999
#define id_own_format_next_field 999

#define id_own_format_new_name 300

#define id_new_format_brand 300
#define id_new_format_article_number 301
#define id_new_format_description 302

#define id_new_format_paper 500
#define id_first_unit 700
#define id_second_unit 701

#define id_third_unit 702

#define id_exchange_banner 557
#define id_offered 1150
#define id_exchange_add 666
#define id_add_all 667
#define id_exchange_remove 555
#define id_remove_all 556
#define id_gathered 1151
#define id_exchange_save 999

#define id_exchange_open 333
