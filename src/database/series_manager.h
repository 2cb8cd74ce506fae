#pragma once
#include <windows.h>

// Leads through the setup of a series in an empty document: sheet, background, help lines and table. True when the user
// has gone through to the end; the table's fields can be put on the label then.
bool ser_show_series_manager(HWND owner);
