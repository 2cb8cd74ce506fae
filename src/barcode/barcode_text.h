#pragma once
#include <string_view>

#include "barcode/bar_symbol.h"

struct ReadableText {
    bool has_check_digit = true;
    bool hides_start_stop = true;  // also the check characters that belong to them
    std::string addon = {};        // of an EAN 13
};
// Each adds the text that people read below, beside or inside the bars.
using BarcodeTextWriter = void(BarSymbol& symbol, const ReadableText& options);

BarcodeTextWriter bc_add_text_below;  // the data as it is
BarcodeTextWriter bc_add_codabar_text;
BarcodeTextWriter bc_add_code93_text;
BarcodeTextWriter bc_add_code128_text;
BarcodeTextWriter bc_add_ean13_text;
BarcodeTextWriter bc_add_ean8_text;
BarcodeTextWriter bc_add_upca_text;
BarcodeTextWriter bc_add_upce_text;
BarcodeTextWriter bc_add_text_in_rings;
BarcodeTextWriter bc_add_arc_mixed_text;

std::string bc_code128_digits(std::string_view codes);  // of set C, where a character stands for two
