#pragma once
#include <windows.h>

void prt_show_no_print_dialog(HWND owner);  // whether the selected elements are printed
