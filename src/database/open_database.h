#pragma once
#include <windows.h>

#include "doc/document.h"

// The table that the open label takes its records from. False: it is the same as before.
bool dbs_open_database(HWND owner, bool for_series = false);  // the series manager says so in the title
bool dbs_has_table_ending(const std::string& path);
bool dbs_create_database(HWND owner);  // a new, empty one

// The file is there but has no table of that name any more: the user says which one takes its place. False: none.
bool dbs_choose_other_table(HWND owner, DatabaseLink& link);
