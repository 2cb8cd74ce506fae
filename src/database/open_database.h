#pragma once
#include <windows.h>

// The table that the open label takes its records from. False: it is the same as before.
bool dbs_open_database(HWND owner, bool for_series = false);  // the series manager says so in the title
bool dbs_create_database(HWND owner);                         // a new, empty one
