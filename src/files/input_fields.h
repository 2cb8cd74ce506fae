#pragma once
#include <windows.h>

#include <optional>
#include <string>
#include <vector>

#include "doc/document.h"

// Input fields of templates: texts, barcodes and pictures that somebody else will fill in. Each has a name, by which
// other programs find it.

bool fill_can_be_input_field(const ElementRecord& element);
bool fill_has_input_fields(const Elements& elements);

// Makes input fields of the elements, in their order, and gives them their names. With `alone` the others are none any
// more.
void fill_name_input_fields(Elements& elements, const std::vector<int>& chosen, const std::vector<std::string>& names,
                            bool alone);

// A name that is missing or doubled: the row of the later one.
struct FieldNameFault {
    int row, message;
    bool operator==(const FieldNameFault&) const = default;
};
std::optional<FieldNameFault> fill_check_field_names(const std::vector<std::string>& names);

// The user names elements of the open label, and may save it as a template right there.
void fill_show_create_fields_dialog(HWND owner, const std::vector<int>& chosen, bool alone);
