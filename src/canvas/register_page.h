#pragma once
#include <windows.h>

#include "formats/sheet_format.h"

// The page "Registerdeckblatt-Einteilung": only for single A4 labels.
bool view_can_have_register(const SheetFormat& format);
INT_PTR CALLBACK RegisterDivisionPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam);
