#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "barcode/symbology.h"

// Fields of tables whose values are not shown as text. How the name of a field begins, in any case, tells what it
// holds.
struct SpecialField {
    std::string_view name;
    char letter;  // in the list of a new table's fields
    int length;
    std::optional<Symbology> barcode = {};
};

inline constexpr SpecialField picture_field = {"BILD", 'b', 250};  // the name of a picture file
inline constexpr SpecialField pdf417_field = {"PDF417", '8', 250};
const std::vector<SpecialField>& dbs_special_fields();  // these and those of barcodes

const SpecialField* dbs_special_field(std::string_view field_name);  // nullptr for a text
std::optional<Symbology> dbs_barcode_of_field(std::string_view field_name);
bool dbs_is_picture_field(std::string_view field_name);
