#pragma once
#include <windows.h>

#include <string>

int app_win_main(HINSTANCE instance, const std::string& command_line, int show);
