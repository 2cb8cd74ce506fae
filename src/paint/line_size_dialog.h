#pragma once
#include <windows.h>

void pic_show_line_size_dialog(HWND owner);  // of the tools that draw
