#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "print/sheet_pages.h"

// Show pages as they would be printed, one at a time. From that of a document the user may go on to print it, or of a
// series the sheet alone that he sees: gives what he wants to print.
void prt_show_preview_of(HWND owner, const SheetPages& pages);
std::optional<Document> prt_show_preview(HWND owner, const Document& document, const std::string& file_name);
