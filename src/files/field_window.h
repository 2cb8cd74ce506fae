#pragma once
#include <windows.h>

// "Datenbankserie bearbeiten", a window beside the label: the user drags the table's fields to the label and aligns
// them. Each label printed then shows them with the values of its record. With `for_series` the series manager has
// opened it.
void dbs_open_field_window(HWND owner, bool for_series = false);
