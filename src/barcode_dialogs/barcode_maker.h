#pragma once
#include <windows.h>

#include "barcode/barcode_request.h"
#include "barcode/pdf417_element.h"
#include "doc/view.h"

// Gives a new element its size and place. False when it is larger than the label.
bool bc_place_new_element(const Scene& scene, ElementRecord& element, double magnification);

// Twelve digits are an EAN number without its check digit or an American one that has it. Where the last one could be
// it the user is asked. Gives the number as it is meant; nothing when he takes neither.
std::optional<std::string> bc_ask_for_whole_number(HWND owner, Symbology symbology, const std::string& typed);
bool bc_tell_wrong_check_digit(HWND owner, Symbology symbology, const std::string& number);  // false: it has none

// Puts the barcode on the open label, or in place of an element that is there. False: nothing has changed, and the user
// was told why.
bool bc_make_element(HWND owner, const BarcodeRequest& request, std::optional<int> in_place = {});
bool bc_make_pdf417_element(HWND owner, const Pdf417Request& request, std::optional<int> in_place = {});
