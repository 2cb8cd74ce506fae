#pragma once
#include "barcode_dialogs/barcode_maker.h"
