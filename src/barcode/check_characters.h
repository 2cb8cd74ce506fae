#pragma once
#include <string_view>

// The character that proves a barcode read rightly; 0 when the data has a character that the symbology does not know.

char bc_check_modulo10(std::string_view digits);  // EAN, UPC and Code 2/5
char bc_check_upc_e(std::string_view digits);     // of "0" and the six digits
char bc_check_codabar(std::string_view text);     // start and stop letter included
char bc_check_code39(std::string_view text);
char bc_check_code93(std::string_view text, int most_weight);  // 20 for the first character, 15 for the second
char bc_check_code128(std::string_view text);                  // start character included

// The value of each character is its place here.
inline constexpr std::string_view codabar_characters = "0123456789-$:/.+ABCD";
inline constexpr std::string_view code39_characters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ-. $/+%";
inline constexpr std::string_view code93_characters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ-. $/+%\x14\x15\x1F\x1B";
inline constexpr std::string_view code128_characters =  // set B, as it is typed
    " !\"#$%&'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_`abcdefghijklmnopqrstuvwxyz{|}~";

bool bc_is_digits(std::string_view text);  // false when empty
