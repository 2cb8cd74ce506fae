#pragma once
#include "ui.h"

#define id_paths 101
#define id_choose_archive 100
#define id_with_fonts 223

#define id_archive_choose_folder 102

#define id_address 100

#define id_template 102
#define id_as_sheet 222
#define id_export 101

#define id_choice 111

#define id_cd_choose_folder 900
#define id_cd_folder 200
