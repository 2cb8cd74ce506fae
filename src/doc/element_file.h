#pragma once
#include <optional>

#include "doc/document.h"
#include "support/bytes.h"

// Elements as they stand in label files, in the element library and in catalogues.

// Any change of the layout raises it, so that older programs refuse the file instead of reading it wrongly. What is new
// at the end of all elements raises newest_element_layout as well, in the head of label files newest_head_level:
// readers ask for those before they read a field.
constexpr int label_file_version = 20;

// What surrounds the elements of a file
struct ElementFileContext {
    int version = label_file_version;
    bool work_area_turned = false;     // by a quarter
    DatabaseLink* database = nullptr;  // takes what database elements say of their table
};

void doc_write_element(ByteWriter& file, const ElementRecord& element, const DatabaseLink& database = {});
// Nothing when the record cannot be one: what follows it is then lost too.
std::optional<ElementRecord> doc_parse_element(ByteReader& file, const ElementFileContext& context = {});
