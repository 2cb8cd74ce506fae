#pragma once
#include <functional>
#include <string>

#include "doc/document.h"

// After reading, elements have no pictures. This makes them, and the boxes that only a picture gives.

struct Completion {
    bool fonts_missing = false;
    bool pictures_moved = false;  // found elsewhere: the elements name the new place
    bool cancelled = false;
};
Completion complete_elements(Document& document, const std::function<bool(int done, int total)>& go_on = {});
Completion complete_element(ElementRecord& element);

// The engines that do it, filled in at start. What is missing leaves its elements without picture.
struct ElementEngines {
    bool (*font_exists)(const std::string& face) = nullptr;
    Dib (*load_picture)(std::string& path) = nullptr;  // looks for a moved file and then changes the path
    Dib (*draw_symbol)(const ElementRecord&) = nullptr;
    Dib (*draw_barcode)(ElementRecord&) = nullptr;
    Dib (*draw_pdf417)(const ElementRecord&) = nullptr;
};
extern ElementEngines g_element_engines;
