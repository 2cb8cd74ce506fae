#pragma once
#include <windows.h>

#include <string>

#include "print/sheet_drawer.h"

// What would be missing on paper is told before a sheet is spoilt.

// Of one page (from 0), in a line; empty = all is there
std::string prt_misfit_text(const PaperSide& page, int number);

// Looks through all pages that are to be printed. One question names all that would be missing; before the user decides
// he can say where lost files are. False: he does not want to print.
bool prt_may_print(HWND owner, const SheetPages& pages, const SheetChoice& choice);
