#pragma once
#include <windows.h>

// Copies a catalogue to another folder or to a medium. Its labels stay where they are.
void cat_show_copy_catalogue_dialog(HWND owner);
