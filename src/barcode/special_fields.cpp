#include "barcode/special_fields.h"

#include <algorithm>

#include "support/text.h"

static std::vector<SpecialField> make_special_fields()
{
    constexpr int usual_length = 24;
    std::vector<SpecialField> fields = {pdf417_field};
    for (const SymbologyRow& row : bc_symbologies())
        if (!row.field.empty())
            fields.push_back({row.field, row.field_letter, row.digits ? static_cast<int>(row.digits) + 1 : usual_length,
                              row.symbology});
    std::ranges::sort(fields, {}, &SpecialField::letter);
    fields.insert(fields.begin(), picture_field);
    return fields;
}

const std::vector<SpecialField>& dbs_special_fields()
{
    static const std::vector<SpecialField> fields = make_special_fields();
    return fields;
}

const SpecialField* dbs_special_field(std::string_view field_name)
{
    std::string letters(field_name);  // as trades write them: EAN-13, Code 128
    std::erase_if(letters, [](char letter) { return letter == '-' || letter == ' '; });
    for (const SpecialField& special : dbs_special_fields())
        if (equal_ignoring_case(letters.substr(0, special.name.size()), special.name))
            return &special;
    return nullptr;
}

bool dbs_is_picture_field(std::string_view field_name)
{
    const SpecialField* special = dbs_special_field(field_name);
    return special && special->name == picture_field.name;
}

std::optional<Symbology> dbs_barcode_of_field(std::string_view field_name)
{
    const SpecialField* special = dbs_special_field(field_name);
    return special ? special->barcode : std::nullopt;
}
