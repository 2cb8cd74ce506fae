#pragma once
#include <windows.h>

#include <string>
#include <vector>

// The files that hold the long texts of a table. They lie beside it and have its name.
std::vector<std::string> dbs_memo_files(const std::string& table_path);

// Asks whether the table shall be copied before records or fields are lost, and where to. False: the user wanted the
// copy but there is none, so nothing may be deleted.
bool dbs_offer_backup_copy(HWND owner, const std::string& table_path);
