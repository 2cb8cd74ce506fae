#pragma once
#include <windows.h>

#include <string>

// Label files anywhere on the computer, chosen in the system's file dialogs.

// With our page below the system's controls it shows what is marked. Gives the file; empty when none was opened.
std::string file_open_by_dialog(HWND owner, bool with_preview);

// Begins a new document with a sheet template (".dsv"). False: none was opened.
bool doc_open_dsv_file(HWND owner, bool with_preview);

// Puts the elements of another label into the element clipboard, as the work area of the open one shows them. False:
// there are none.
bool doc_import_from_file(HWND owner);

bool file_save_by_dialog(HWND owner, int kind);  // offered first. False: not saved

void file_delete_label_file(HWND owner);
