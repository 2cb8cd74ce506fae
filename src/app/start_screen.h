#pragma once
#include <windows.h>

bool app_show_start_screen(HINSTANCE instance);  // false: the user does not want to go on
