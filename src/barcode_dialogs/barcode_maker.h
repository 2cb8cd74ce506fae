#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "barcode/circular.h"
#include "barcode/symbology.h"
#include "doc/element_record.h"
#include "doc/view.h"

// What a user says of a barcode.
struct BarcodeRequest {
    Symbology symbology = Symbology::ean13;
    std::string text = {};  // without start and stop; EAN and UPC codes may have their check digit
    char start_stop = 'A';  // letter of a Codabar, character set of a Code 128
    bool check_digit = true, show_text = true, show_start_stop = false;
    std::string addon = {};    // five digits beside an EAN 13
    double magnification = 0;  // 0 = natural size, may be shrunk to the label
};
BarcodeRequest bc_request_of(const ElementRecord& barcode);

// The element with the data and look that was asked for; its place and size stay. Nothing when the text does not suit.
std::optional<ElementRecord> bc_build_element(const BarcodeRequest& request, ElementRecord element = {});

// Gives a new element its place, and any its size. False when it is larger than the label.
bool bc_place_new_element(const Scene& scene, ElementRecord& element, double magnification);
bool bc_size_element(const Scene& scene, ElementRecord& element, double magnification);

// Puts a finished symbol on the open label, or in place of an element that is there. It begins where that is seen and
// grows towards where there is room. False: it is larger than the label, nothing has changed, and the user was told.
bool bc_put_element(HWND owner, ElementRecord element, std::optional<int> in_place);

// Puts the barcode on the open label, or in place of an element that is there. False: nothing has changed, and the user
// was told why.
bool bc_make_element(HWND owner, const BarcodeRequest& request, std::optional<int> in_place = {});

// A circular barcode: an even number of digits with the check digit, or four or six in two halves with a Code 39.
struct CircularRequest {
    std::string digits = {};
    bool in_halves = false;
    ArcGeometry geometry = {};  // of a whole one
    bool for_cd = false;        // as large as the middle of a CD
    bool check_digit = false, show_text = true;
};
double bc_magnification_for_cd(const ElementRecord& circular);
bool bc_make_circular_element(HWND owner, const CircularRequest& request, std::optional<int> in_place = {});
