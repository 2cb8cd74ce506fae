#pragma once
#include "ui.h"

#define id_search_field 103
#define id_search_text 100
#define id_within 119
#define id_range 300
#define id_range_field 104
#define id_search_from 310
#define id_search_to 311
#define id_search_match_case 333
#define id_range_needs_both 334
#define id_only_beginnings 335
#define id_search_hint 336
