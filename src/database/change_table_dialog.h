#pragma once
#include <windows.h>

#include <string>

void dbs_show_edit_dialog(HWND owner, const std::string& table_path);  // "Datenbank ändern": adds and removes fields
