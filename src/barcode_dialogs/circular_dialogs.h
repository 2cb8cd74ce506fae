#pragma once
#include <windows.h>

// Circular barcodes, alone or as a series: Code 2/5 whose rings the user describes, and the one in two halves for CDs.
void bc_show_code25_arc_dialog(HWND owner);  // changes the one that is selected
void bc_show_code25_arc_mixed_dialog(HWND owner);
