#pragma once
#include "ui.h"

#define id_format_picture 800
#define id_format_tree 305
#define id_take_template 1165
#define id_templates 1152

#define id_column 500
#define id_term 600
#define id_format_search 999

#define id_pages 3302
#define id_banner_upright 3201
#define id_lying 3202
#define id_picture 3501
#define id_a4 3600
#define id_a3 3601

#define id_envelope_width 103
#define id_envelope_height 104
#define id_envelope_standard 10
#define id_envelope_remove 9

#define id_variants 100

#define id_design_tree 300
#define id_design_preview 1039
#define id_design_open 200
