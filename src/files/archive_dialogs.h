#pragma once
#include <windows.h>

#include <string>

// The open document, which has been saved, goes into an archive that the user names.
void xchg_show_export_dialog(HWND owner, const std::string& label_file);  // of the open document, or of a label of it

// The user chooses an archive and a folder for it; its label is then the open document.
void xchg_show_import_dialog(HWND owner);
