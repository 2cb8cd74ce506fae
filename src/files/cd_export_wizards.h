#pragma once
#include <windows.h>

#include <string>

// A sibling program goes into a folder together with one catalogue or one template, from where it can be burned on a CD
// or installed. The program is copied from its folder.
void xchg_run_catalogue_export_wizard(HWND owner, const std::string& program_folder);
void xchg_run_template_export_wizard(HWND owner, const std::string& program_folder);
