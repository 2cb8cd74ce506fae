#pragma once
#include <windows.h>

#include "barcode/symbology.h"

// What a user, a scanner or a table says of a barcode.
struct BarcodeRequest {
    Symbology symbology = Symbology::ean13;
    std::string text = {};  // without start and stop; EAN and UPC numbers may have their check digit
    char start_stop = 0;    // one of the choices of its symbology; 0 = the usual one
    bool check_digit = true, show_text = true, show_start_stop = false;
    std::string addon = {};     // five digits beside an EAN 13
    ArcGeometry geometry = {};  // of a circular one
    double magnification = 0;   // 0 = natural size, may be shrunk to the label
    bool for_cd = false;        // circular ones: as large as the middle of a CD instead
};
BarcodeRequest bc_request_of(const ElementRecord& barcode);
// For codes of scanners and tables. They have their check characters already where the symbology leaves that open.
BarcodeRequest bc_request_for_code(Symbology symbology, const std::string& code);

// What is typed as its bars can say it: without blanks and dashes that only help people to read, in capitals where it
// has no small letters
std::string bc_suit_text(Symbology symbology, std::string text);

// EAN and UPC numbers end with a digit that proves them right. Users, scanners and tables give it or leave it to the
// program.
char bc_check_digit_of(Symbology symbology, std::string_view number);              // the right one; 0: it has none yet
bool bc_is_proven(Symbology symbology, std::string_view number);                   // it has the right one
std::string bc_without_check_digit(Symbology symbology, std::string_view number);  // if it has the right one
std::string bc_with_check_digit(Symbology symbology, const std::string& text);     // as it stands below the bars
// American numbers are EAN numbers that begin with a 0, which nobody writes, and spreadsheets drop zeros in front.
// Gives the number with them; nothing when its last digit proves that it is none.
std::optional<std::string> bc_with_lost_zeros(Symbology symbology, const std::string& number, size_t most = 1);

// What the bars say, check characters not yet; empty when the text does not suit.
std::string bc_data_of(Symbology symbology, const std::string& text, char start_stop = 0);

// The element with the data and look that was asked for; its place and size stay. Nothing when the text does not suit.
std::optional<ElementRecord> bc_build_element(const BarcodeRequest& request, ElementRecord element = {});
