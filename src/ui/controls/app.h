#pragma once
#include "ui.h"

#define id_data_folder 1093
#define id_data_browse 111

#define id_music 112

#define id_sign 333
#define id_windows 1234
#define id_edition 1235
#define id_about_memory 201
