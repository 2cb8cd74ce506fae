#pragma once
#include <windows.h>

#include "barcode/scanner.h"

// Asks for port and transmission. False when cancelled. The port cannot be changed while it is open.
bool scan_show_setup_dialog(HWND owner, ScannerPort& port, bool is_open);
