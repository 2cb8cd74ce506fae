#pragma once
#include <windows.h>

#include <optional>
#include <string>

// "Datenbank erstellen": the user describes the fields of a new dBase table and says where it is kept. Gives the path
// of the empty table; nothing when he cancelled.
std::optional<std::string> dbs_show_create_dialog(HWND owner);
