#pragma once
#include <windows.h>

#include <functional>
#include <string>

#include "doc/label_file.h"

// After reading, elements have no pictures and some have no size yet. This makes both. The document then names the
// places where its files are now (see named_files.h); a picture that is nowhere keeps its name and shows nothing.

struct Completion {
    bool fonts_missing = false;
    std::vector<std::string> damaged;  // pictures that are there but cannot be read
    bool cancelled = false;
};
Completion complete_elements(Document& document, const std::string& path,
                             const std::function<bool(int done, int total)>& go_on = {});

// The same for a whole label file. Whatever shows, prints or changes one calls this after reading it, so that all see
// the same: series of older sheets are spread, and centred elements lie where their texts put them.
Completion doc_complete_file(LabelFile& file, const std::string& path,
                             const std::function<bool(int done, int total)>& go_on = {});

// The same for a file that the user opens: he is asked for what is lost, and can cancel the rest. The search can then
// tell him what is missing or damaged.
class FileFinder;
Completion doc_complete_opened(LabelFile& file, const std::string& path, FileFinder& search);

// What was nowhere then may have come since, or lie in a folder that the user has named.
void doc_complete_lost(Document& document);

// For a file that is changed and written, not shown: loads only pictures that have no size yet.
void doc_complete_unseen(LabelFile& file, const std::string& path);

// The engines that do it, filled in at start. Without one its elements stay as they are.
struct ElementEngines {
    bool (*font_exists)(const std::string& face) = nullptr;
    Dib (*load_picture)(const std::string& path) = nullptr;  // without a message
    Dib (*draw_symbol)(const ElementRecord& symbol) = nullptr;
    Dib (*draw_pdf417)(const ElementRecord& element) = nullptr;
    void (*read_fields)(DatabaseLink& link) = nullptr;             // names and types of its table's fields
    SIZE (*barcode_size)(const ElementRecord& barcode) = nullptr;  // label units
    void (*barcode_to_file)(ElementRecord& barcode) = nullptr;     // its box, which is wider in files
    void (*barcode_from_file)(ElementRecord& barcode) = nullptr;
    std::string (*barcode_text)(const ElementRecord& barcode) = nullptr;           // what people read of it
    SIZE (*picture_size)(const Document& document, const Dib& picture) = nullptr;  // of a new one on its label, in dots
    // Turns an element of an old file, placed as the turned work area shows it, onto the unturned label
    void (*place_turned)(const Document& document, ElementRecord& element) = nullptr;
    void (*settle)(Document& document, bool is_older_sheet) = nullptr;  // series and centred elements
};
extern ElementEngines g_element_engines;
