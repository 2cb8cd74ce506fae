#pragma once
#include "ui.h"

#define id_picture_info_name 149
#define id_picture_info_size 151
#define id_depth 150
#define id_picture_info_zoom 153
#define id_picture_info_memory 167

#define id_widths 100
