#pragma once
#include <windows.h>

#include "barcode/symbology.h"

// What a user, a scanner or a table says of a barcode.
struct BarcodeRequest {
    Symbology symbology = Symbology::ean13;
    std::string text = {};  // without start and stop; EAN and UPC codes may have their check digit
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

// What the bars say, check characters not yet; empty when the text does not suit.
std::string bc_data_of(Symbology symbology, const std::string& text, char start_stop = 0);

// The element with the data and look that was asked for; its place and size stay. Nothing when the text does not suit.
std::optional<ElementRecord> bc_build_element(const BarcodeRequest& request, ElementRecord element = {});

// Gives an element its size where there is so much room along and across its bars, in label units. False when it is
// larger.
bool bc_size_element(ElementRecord& element, SIZE room, double magnification = 0);
double bc_magnification_for_cd(const ElementRecord& circular);
