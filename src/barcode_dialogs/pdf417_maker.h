#pragma once
#include <windows.h>

#include <optional>

#include "barcode/pdf417_element.h"

// Puts the symbol on the open label, or in place of an element that is there. False: nothing has changed, and the user
// was told why.
bool bc_make_pdf417_element(HWND owner, const Pdf417Request& request, std::optional<int> in_place = {});
