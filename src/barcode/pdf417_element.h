#pragma once
#include <optional>
#include <string>

#include "doc/element_record.h"

struct Pdf417Request {
    std::string text;  // or the name of the file whose contents are the symbol's
    bool is_file = false;
    int rows = 0, columns = 0;  // 0 = as needed
    bool binary = false;
};
Pdf417Request bc_pdf417_request_of(const ElementRecord& element);

// The element that shows such a symbol; its place stays. Nothing when the data does not fit into a symbol or its file
// cannot be read.
std::optional<ElementRecord> bc_build_pdf417(const Pdf417Request& request, ElementRecord element = {});
Dib bc_render_pdf417_element(const ElementRecord& element);  // its picture alone
