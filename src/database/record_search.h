#pragma once
#include <windows.h>

#include <memory>
#include <optional>

#include "kits/tables/tables.h"

// "Suche in Datenbank": the record that the user has found; nothing when he cancelled or the table is away.
std::optional<int> dbs_show_search_dialog(HWND owner, std::shared_ptr<const TableRows> table);
