#pragma once
#include <array>
#include <optional>
#include <string_view>

#include "barcode/symbology.h"

// Fields of tables whose values are not shown as text. How the name of a field begins tells what it holds.
struct SpecialField {
    std::string_view name;
    char letter;  // in the list of a new table's fields
    int length;
    std::optional<Symbology> barcode = {};
};

inline constexpr SpecialField picture_field = {"BILD", 'b', 250};  // the name of a picture file
inline constexpr SpecialField pdf417_field = {"PDF417", '8', 250};
inline constexpr std::array special_fields = {picture_field,
                                              SpecialField{"EAN13", '1', 12, Symbology::ean13},
                                              SpecialField{"EAN8", '2', 7, Symbology::ean8},
                                              SpecialField{"CODABAR", '3', 24, Symbology::codabar},
                                              SpecialField{"CODE39", '4', 24, Symbology::code39},
                                              SpecialField{"CODE93", '5', 24, Symbology::code93},
                                              SpecialField{"CODE25", '6', 24, Symbology::code25},
                                              SpecialField{"CODE128", '7', 24, Symbology::code128},
                                              pdf417_field};

constexpr const SpecialField* dbs_special_field(std::string_view field_name)  // nullptr for a text
{
    for (const SpecialField& special : special_fields)
        if (field_name.starts_with(special.name))
            return &special;
    return nullptr;
}

constexpr std::optional<Symbology> dbs_barcode_of_field(std::string_view field_name)
{
    const SpecialField* special = dbs_special_field(field_name);
    return special ? special->barcode : std::nullopt;
}

constexpr bool dbs_is_picture_field(std::string_view field_name) { return field_name.starts_with(picture_field.name); }
