#pragma once
#include <windows.h>

// The dialog that makes and changes barcodes, with a tab for each type. The menu command of a type tells the first tab;
// any other that of the type used last.
void bc_show_type_picker(HWND owner, int command);
