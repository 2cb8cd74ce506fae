#pragma once
#include <windows.h>

// Asks step by step for the measures of a new sheet and puts it in front of the own formats. False: none was made.
bool fmt_run_own_format_wizard(HWND owner);
