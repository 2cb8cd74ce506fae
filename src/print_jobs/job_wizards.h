#pragma once
#include <windows.h>

// Print a stored job again: the user picks it, changes how many of each label he wants, and prints.
void prt_show_job_wizard(HWND owner);     // of stored labels
void prt_show_db_job_wizard(HWND owner);  // of records; shows their label in the main window as long as it is open
