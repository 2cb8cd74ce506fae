#pragma once
#include <windows.h>

void app_show_about(HWND owner);
