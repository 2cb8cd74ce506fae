#pragma once
#include <windows.h>

// "Datei suche": finds the label files of a folder by their sheet and by what stands on them, shows their labels, and
// opens or prints them. The open document is left only when the user opens a file.
void file_show_search_dialog(HWND owner);
