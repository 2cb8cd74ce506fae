#pragma once
#include <windows.h>

// The dialog that makes and changes barcodes, with a tab for each type. The number of the menu command tells the first
// tab: 560 PDF 417, 1410 EAN 13, 1420 EAN 8, 1430 Codabar, 1440 Code 39, 1450 Code 93, 1460 Code 2/5, 1470 Code 128,
// 616 UPC A, 617 UPC E; any other the one used last.
void bc_show_type_picker(HWND owner, int command);
