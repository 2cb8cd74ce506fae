#pragma once
#include <windows.h>

// Copies label files, with all that they show, to another folder or a medium.
void file_show_copy_dialog(HWND owner);
