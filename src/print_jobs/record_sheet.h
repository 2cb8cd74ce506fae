#pragma once
#include <windows.h>

// "Datensätze auswählen": the user picks records of the open label's table and prints them.
void dbs_show_db_print_sheet(HWND owner);
