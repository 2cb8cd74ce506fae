#pragma once
#include <windows.h>

#include <string>

#include "print/sheet_pages.h"

// Shows pages as they would be printed, one at a time. True: the user wants to print now, where that is offered.
bool prt_show_preview_of(HWND owner, const SheetPages& pages, bool offers_printing = false);
bool prt_show_preview(HWND owner, const Document& document, const std::string& file_name);
