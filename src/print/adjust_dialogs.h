#pragma once
#include <windows.h>

#include "doc/document.h"
#include "print/printer.h"

// The user tells the program how his printers place the paper. The document's sheet serves for trying it out.

void prt_show_adjust_dialog(HWND owner, const Document& document, const Printer& printer);
void prt_show_back_adjust_dialog(HWND owner, const Printer& printer);

// Chooses a printer and adjusts it; the program prints with it from then on.
void prt_show_adjust_print_dialog(HWND owner, const Document& document);

// Warns before a sheet is chosen whose labels begin where the printer cannot print. False: the user chooses another.
bool prt_warn_printable_area(HWND owner, const SheetFormat& format);
