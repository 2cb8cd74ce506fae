#pragma once
#include <windows.h>

#include <commctrl.h>

#include "support/text.h"

// Lists whose rows have several columns
void ui_add_column(HWND list, int column, const UiText& title, int width_px, int format = LVCFMT_LEFT);
