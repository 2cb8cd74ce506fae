#pragma once
#include <windows.h>

#include "formats/sheet_format.h"

// The user puts sheets together from stored labels and prints them. The open document has no part in it.
void prt_show_composition_wizard(HWND owner, const SheetFormat& format);
