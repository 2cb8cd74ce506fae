#pragma once
#include <windows.h>

// "Datensätze anzeigen": the open label shows the record that the user selects in the list. He can edit records, save
// the shown label or keep it in place of the design; else the design comes back.
void dbs_show_records_dialog(HWND owner);
