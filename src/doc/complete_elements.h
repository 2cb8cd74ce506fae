#pragma once
#include <windows.h>

#include <functional>
#include <string>

#include "doc/document.h"

// After reading, elements have no pictures and some have no size yet. This makes both.

struct Completion {
    bool fonts_missing = false;
    bool pictures_moved = false;  // found elsewhere: the document names the new place
    bool cancelled = false;
};
// Pictures that are not where they were are looked for beside the document's file. What is not there either the user is
// asked for, or it is left out: its element keeps the name and shows nothing.
enum class LostPictures { asked_for, left_out };
Completion complete_elements(Document& document, const std::string& path, LostPictures lost = LostPictures::asked_for,
                             const std::function<bool(int done, int total)>& go_on = {});

// The engines that do it, filled in at start. Without one its elements stay as they are.
struct ElementEngines {
    bool (*font_exists)(const std::string& face) = nullptr;
    Dib (*load_picture)(std::string& path) = nullptr;  // looks for a moved file and then changes the path
    Dib (*draw_symbol)(const ElementRecord& symbol) = nullptr;
    Dib (*draw_pdf417)(const ElementRecord& element) = nullptr;
    void (*read_fields)(DatabaseLink& link) = nullptr;             // names and types of its table's fields
    SIZE (*barcode_size)(const ElementRecord& barcode) = nullptr;  // label units
    // Turns an element of an old file, placed as the turned work area shows it, onto the unturned label
    void (*place_turned)(const Document& document, ElementRecord& element) = nullptr;
    // Series of a document that was read: those of an older sheet may stand on its first label alone
    void (*refresh_series)(Document& document, bool is_older_sheet) = nullptr;
};
extern ElementEngines g_element_engines;
