#pragma once
#include "barcode/bar_symbol.h"
#include "barcode/symbology.h"

struct ReadableText {
    bool has_check_digit = true;
    bool hides_start_stop = true;  // also the check characters that belong to them
    std::string addon = {};        // of an EAN 13
};
// Adds the text that people read below, beside or inside the bars.
void bc_add_readable_text(BarSymbol& symbol, Symbology symbology, const ReadableText& options);
