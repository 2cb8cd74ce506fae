#pragma once
#include <functional>

#include "overlays/sheet_rules.h"
#include "print/sheet_pages.h"

// What pages lack only on paper: barcodes that readers miss there, and what lies where the printer prints nothing.

struct PrinterPaper {
    SheetFormat format;  // as the sheet is fed
    SheetView place;
    SIZE printed_px = {};         // what the printer reaches, from the corner of its device context
    bool filled_in_only = false;  // of a form: what does not come from its edit boxes is there already
};
using FindPaper = std::function<PrinterPaper(const PaperSide& page)>;

// The same pages, which note it as they are composed. Without a printer that is what each would lack.
SheetPages prt_look_at_paper(const SheetPages& pages, const FindPaper& find_paper = {});
