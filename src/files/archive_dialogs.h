#pragma once
#include <windows.h>

#include <string>

// The open document, or a label of it, goes into an archive that the user names. It has been saved as that file.
void xchg_show_export_dialog(HWND owner, const std::string& label_file);

// The user chooses an archive and a folder for it; its label is then the open document.
void xchg_show_import_dialog(HWND owner);
void xchg_import_archive(HWND owner, const std::string& archive);  // the same with this one
