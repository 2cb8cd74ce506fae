#pragma once
#include <windows.h>

#include <string>

// Asks whether the table shall be copied before records or fields are lost, and where to. False: the user wanted the
// copy but there is none, so nothing may be deleted.
bool dbs_offer_backup_copy(HWND owner, const std::string& table_path);
