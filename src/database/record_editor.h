#pragma once
#include <windows.h>

#include <string>

// "Datensatz bearbeiten": shows and changes the records of a dBase table one by one, adds and deletes them.
void dbs_show_record_edit_dialog(HWND owner, const std::string& table_path, int record);
