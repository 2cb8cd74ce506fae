#pragma once
#include <windows.h>

#include <string>

// The program's own Open and Save: the folders of the data folder and their label files, a page for each kind of file
// (see label_file_kinds.h).

// Opens the file that the user chooses, after the question about changes of the open document. Gives the file; empty
// when none was opened.
std::string file_open_manager(HWND owner, int first_page);
// A kind without a page is saved in the system's dialog. False when the user left it without saving.
bool file_save_manager(HWND owner, int first_page);
