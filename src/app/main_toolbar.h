#pragma once
#include <windows.h>

// The bar across the top of the main window. There is a standard and a professional set of buttons; the user switches
// between them.

HWND tb_create_main_toolbar(HWND frame);  // with the set that is switched on; the one before is gone
