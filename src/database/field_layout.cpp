#include "database/field_layout.h"

#include <algorithm>

#include "barcode/special_fields.h"
#include "database/data_source.h"

// The texts of the design show the alignment with a bar.
static std::string design_text(const std::string& name, FieldAlign align)
{
    return (align == field_right ? "" : "|") + name + (align == field_left ? "" : "|");
}

static std::string name_of(const Document& document, const ElementRecord& field)
{
    const std::vector<std::string> names = dbs_field_names(document.database);
    if (field.db_table >= 0 && field.db_table < static_cast<int>(names.size()))
        return names[field.db_table];
    std::string name = field.text;
    std::erase(name, '|');
    return name;
}

static void align_field(const Document& document, ElementRecord& field, FieldAlign align)
{
    field.text = design_text(name_of(document, field), align);
    field.ref_a = align;
    const bool is_upright = field.angle % 180 != 0;
    field.set_state(state_centred, align == field_centred);
    field.set_state(state_centred_vertically, align == field_centred && is_upright);
}

bool dbs_align(Document& document, const std::vector<int>& elements, FieldAlign align)
{
    bool changed = false;
    for (const int index : elements) {
        ElementRecord& element = document.elements()[index];
        const bool is_special = dbs_special_field(document.database.field_name(element.db_table));
        if (element.kind != ElementKind::db_field || (align != field_left && (element.angle % 90 != 0 || is_special)))
            continue;
        align_field(document, element, align);
        changed = true;
    }
    return changed;
}

static bool are_two_fields(const Document& document, const std::vector<int>& elements)
{
    return elements.size() == 2 && std::ranges::all_of(elements, [&](int index) {
               return document.elements()[index].kind == ElementKind::db_field;
           });
}

bool dbs_pair_fields(Document& document, const std::vector<int>& elements)
{
    if (!are_two_fields(document, elements))
        return false;
    for (int i = 0; i < 2; ++i) {
        ElementRecord& field = document.elements()[elements[i]];
        align_field(document, field, field_left);
        field.pair_index = static_cast<int16_t>(i + 1);
        field.partner = static_cast<int16_t>(elements[1 - i]);
    }
    return true;
}

bool dbs_free_fields(Document& document, const std::vector<int>& elements)
{
    if (!are_two_fields(document, elements))
        return false;
    for (const int index : elements)
        document.elements()[index].pair_index = document.elements()[index].partner = 0;
    return true;
}

bool dbs_fit_pictures(Document& document, const std::vector<int>& elements, int16_t fit)
{
    bool changed = false;
    for (const int index : elements) {
        ElementRecord& element = document.elements()[index];
        if (element.kind != ElementKind::db_field ||
            !dbs_is_picture_field(document.database.field_name(element.db_table)))
            continue;
        element.sub_kind = fit;
        changed = true;
    }
    return changed;
}
