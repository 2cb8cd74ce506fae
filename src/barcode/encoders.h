#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "barcode/bar_symbol.h"
#include "barcode/circular.h"

struct BarcodeOptions {
    bool check_digit = true;      // add it where the symbology leaves that open; off for data that has it already
    bool show_text = true;        // that people read, below, beside or inside the bars
    bool has_check = true;        // the data has it then; the text of a Code 93 leaves it out
    bool hide_start_stop = true;  // in the text
    std::string addon = {};       // five digits beside an EAN 13
    ArcGeometry geometry = {};    // of a circular one
};

// Each gives nothing when the data has a character that its symbology does not know, or too few digits.
using BarcodeEncoder = std::optional<BarSymbol>(const std::string& data, const BarcodeOptions& options);

BarcodeEncoder bc_encode_codabar;  // between start and stop letter
BarcodeEncoder bc_encode_code39;
BarcodeEncoder bc_encode_code93;
BarcodeEncoder bc_encode_code128;  // symbol values + 32, the start character first
BarcodeEncoder bc_encode_code25_interleaved;
BarcodeEncoder bc_encode_code25_industrial;
BarcodeEncoder bc_encode_ean13;       // 12 digits; here and below the check digit is made anew if it is given too
BarcodeEncoder bc_encode_ean8;        // 7 digits
BarcodeEncoder bc_encode_upca;        // 11 digits
BarcodeEncoder bc_encode_upce;        // "0" and 6 digits
BarcodeEncoder bc_encode_code25_arc;  // an even number of digits, the check digit among them
BarcodeEncoder bc_encode_arc_mixed;   // four or six digits: half of them on each side, all of them below as Code 39

std::string bc_without_ends(const std::string& data, size_t first, size_t last);  // so many characters
std::string bc_code128_digits(std::string_view codes);                            // of set C, each of which is two

constexpr char code128_start_a = '\x87', code128_start_b = '\x88', code128_start_c = '\x89';
