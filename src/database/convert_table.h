#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "kits/tables/tables.h"

// Saves the table of the open label as a dBase table, which can also be changed here. The label uses the new one from
// then on. False: it is the same as before.
bool dbs_convert_database(HWND owner);

// The names that its columns have then: ten capital letters of each, and no name twice
std::vector<std::string> dbs_dbase_names(const std::vector<std::string>& columns);

// Names the texts that were cut because dBase fields are shorter. Nothing: the file could not be written.
std::optional<std::vector<std::string>> dbs_write_as_dbase(const TableRows& table, const std::string& path);
