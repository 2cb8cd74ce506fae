#pragma once
#include "ui.h"

#define id_day 100
#define id_time 101
#define id_texts 102

#define id_dial 100
#define id_picker_angle 101
#define id_first_quarter 200
