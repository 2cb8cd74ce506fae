#pragma once
#include "ui.h"

#define id_catalogue_number 209
#define id_browse 333
#define id_title1 201
#define id_title2 202
#define id_catalogue_next_field 9999

#define id_catalogue_previous 101
#define id_catalogue_next 102
#define id_catalogue_search 444
#define id_catalogue_save 335
#define id_catalogue_delete 336
#define id_catalogue_print 334

#define id_catalogue_field 200

#define id_with_lines 333

#define id_catalogue 102
#define id_copy_catalogue 101

#define id_library_list 300
#define id_library_with_preview 111
#define id_library_preview 301
#define id_library_add 200
#define id_library_delete 201
#define id_library_take 202
