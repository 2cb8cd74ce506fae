#pragma once
#include <windows.h>

#include <optional>
#include <string>

// "Suche in Datenbank": the record of a dBase table that the user has found; nothing when he cancelled.
std::optional<int> dbs_show_search_dialog(HWND owner, const std::string& table_path);
