#pragma once
#include <windows.h>

#include <string>

// Templates whose input fields others fill in with the program "Mervask". Its folder holds them so:
//     ETool\NAME.TV1            the label
//     ETool\SVerz\NAME\         what is filled in
//     ETool\SVerz\NAME\INHALT\  its pictures

// Stores the open document there; a template of that name is replaced. The document itself stays as it is. False: the
// user was told, an older template is as it was.
bool fill_write_template(HWND owner, const std::string& program_folder, const std::string& name, bool as_sheet);

void fill_show_export_dialog(HWND owner);           // for the program on this computer
void fill_show_export_external_dialog(HWND owner);  // into any folder
