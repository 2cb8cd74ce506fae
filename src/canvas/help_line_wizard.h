#pragma once
#include <windows.h>

// Asks for number, type, colour, length and places of help lines and puts them in the place of those that are there.
void view_run_help_line_wizard(HWND owner);
