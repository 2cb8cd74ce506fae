#pragma once
#include "print/sheet_drawer.h"

// Of each format the sheet that was begun last: whoever prints the next labels is told where it is still free. Every
// print notes it.

int prt_begun_places(const SheetFormat& format);  // before the first free one; 0: no sheet is begun
void prt_note_begun_sheet(const SheetFormat& format, int places);

// The same once a page is printed
int prt_begun_places_after(const PaperSide& page, const SheetChoice& choice, int places);
