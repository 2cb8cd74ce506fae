#pragma once
#include <windows.h>

// "Einzelauswahl aus Datenbank", a window beside the label: the user drags what a record holds to the label, where it
// becomes an ordinary text, picture or barcode. Commands wait until it is closed.
void dbs_open_value_window(HWND owner);
