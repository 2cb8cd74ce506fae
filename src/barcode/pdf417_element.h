#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "doc/element_record.h"
#include "doc/view.h"

struct Pdf417Request {
    std::string text;  // or the name of the file whose contents are the symbol's
    bool is_file = false;
    int rows = 0, columns = 0;  // 0 = as needed
    bool binary = false;
};
Pdf417Request bc_pdf417_request_of(const ElementRecord& element);

// The picture of a PDF417 element; nothing when its data does not fit into a symbol or its file cannot be read.
Dib bc_render_pdf417_element(const ElementRecord& element);

// Puts the symbol on the open label, or in place of an element that is there. False: nothing has changed, and the user
// was told why.
bool bc_make_pdf417_element(HWND owner, const Pdf417Request& request, std::optional<int> in_place = {});
