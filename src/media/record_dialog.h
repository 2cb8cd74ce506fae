#pragma once
#include <windows.h>

// The user records what a camera sees as an AVI file.
void vid_show_record_dialog(HWND owner);
