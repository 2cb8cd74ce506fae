#pragma once
#include "ui.h"

#define id_input_pictures 123
#define id_input_close 9999
