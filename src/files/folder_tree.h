#pragma once
#include <windows.h>

#include <commctrl.h>

#include <string>

// The tree of the data folder in the file management. Folders are named from there on, as "2025\\Akten"; the data
// folder itself has no name, and one that lies elsewhere its whole path. New folders stand at `place` among their
// neighbours.

void file_fill_folder_tree(HWND tree, const std::string& selected, const std::string& elsewhere, HTREEITEM place);
std::string file_selected_folder(HWND tree);
void file_open_selected_folder(HWND tree, HTREEITEM place);  // shows the folders in it
