#include "barcode/bar_symbol.h"

#include "support/message.h"

void bc_draw_symbol(HDC, const BarSymbol&, const RECT&, int, bool) { not_built_yet("Barcodes zeichnen"); }
Dib bc_symbol_to_dib(const BarSymbol&, int) { return {}; }
