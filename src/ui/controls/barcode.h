#pragma once
#include "ui.h"

#define id_barcode_banner 556
#define id_barcode_tabs 200
#define id_barcode_characters 101
#define id_show_text 121
#define id_check 122
#define id_show_start_stop 123
#define id_start_stop_label 202
#define id_start_stop 102
#define id_interleaved 700
#define id_industrial 701
#define id_addon_frame 555
#define id_with_addon 333
#define id_addon 444
#define id_magnification_label 600
#define id_magnification 601
#define id_barcode_series 500

#define id_rows 1026
#define id_columns 1027
#define id_binary 1030
#define id_from_text 1013
#define id_pdf417_from_file 1014
#define id_file 1016
#define id_pdf417_browse 1015

#define id_count 102
#define id_prefix 104
#define id_series_suffix 105

#define id_series_show_text 300
#define id_series_check 301

#define id_series_list 100
#define id_series_sheets 300
#define id_series_preview 200
#define id_series_left 500
#define id_series_centred 501
#define id_series_right 502

#define id_year 1162

#define id_code 100
#define id_circular_characters 111
#define id_from_outside 901
#define id_for_cd 900
#define id_four_digits 300
#define id_circular_radius 500
#define id_six_digits 301
#define id_start_angle 501
#define id_first_start 600
#define id_start_90 601
#define id_start_180 602
#define id_start_270 603
#define id_end_angle 502
#define id_first_end 604
#define id_end_90 605
#define id_end_180 606
#define id_end_270 607
#define id_circular_series 1000

#define id_ascii 508
#define id_pdf417 507
#define id_first_kind 500
#define id_last_kind 510
#define id_connect 202
#define id_disconnect 203
#define id_setup 200
#define id_clear 201

#define id_port 600
#define id_baud_rate 545
#define id_data_bits 546
#define id_parity 547
#define id_stop_bits 548
