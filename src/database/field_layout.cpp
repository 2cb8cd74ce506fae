#include "database/field_layout.h"

#include <algorithm>

#include "barcode/special_fields.h"
#include "database/data_source.h"
#include "doc/document_operations.h"

static std::string name_of(const Document& document, const ElementRecord& field)
{
    if (const std::string name = doc_designed_name(field); !name.empty())
        return name;
    const std::vector<std::string> names = dbs_field_names(document.database);
    const bool is_there = field.db_table >= 0 && field.db_table < static_cast<int>(names.size());
    return is_there ? names[field.db_table] : field.text;
}

static bool is_special(const Document& document, const ElementRecord& field)  // a picture or barcode in its own box
{
    return dbs_special_field(document.database.field_name(field.db_table));
}

static void align_field(const Document& document, ElementRecord& field, FieldAlign align)
{
    doc_align_field(field, name_of(document, field), align);
    const bool is_upright = field.angle % 180 != 0;
    field.set_state(state_centred, align == field_centred);
    field.set_state(state_centred_vertically, align == field_centred && is_upright);
}

// `change` tells whether it suits a field.
static bool change_fields(Document& document, const std::vector<int>& elements, const auto& change)
{
    bool changed = false;
    for (const int index : elements)
        if (ElementRecord& element = document.elements()[index]; element.kind == ElementKind::db_field)
            changed |= change(element);
    return changed;
}

bool dbs_align(Document& document, const std::vector<int>& elements, FieldAlign align)
{
    return change_fields(document, elements, [&](ElementRecord& field) {
        const bool suits = align == field_left || (field.angle % 90 == 0 && !is_special(document, field));
        if (suits)
            align_field(document, field, align);
        return suits;
    });
}

static bool are_two_fields(const Document& document, const std::vector<int>& elements)
{
    return elements.size() == 2 && std::ranges::all_of(elements, [&](int index) {
               return document.elements()[index].kind == ElementKind::db_field;
           });
}

// Also of pairs with a third field
static void end_pairs_of(Document& document, const std::vector<int>& fields)
{
    Elements& elements = document.elements();
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)
        if (std::ranges::count(fields, i) ||
            (elements[i].pair_index != 0 && std::ranges::count(fields, elements[i].partner)))
            elements[i].pair_index = elements[i].partner = 0;
}

bool dbs_pair_fields(Document& document, const std::vector<int>& elements)
{
    const auto has_own_place = [&](int index) { return is_special(document, document.elements()[index]); };
    if (!are_two_fields(document, elements) || std::ranges::any_of(elements, has_own_place))
        return false;
    end_pairs_of(document, elements);
    for (int i = 0; i < 2; ++i) {
        ElementRecord& field = document.elements()[elements[i]];
        align_field(document, field, field_left);
        field.set_state(state_stands_alone | state_joined, false);
        field.pair_index = i + 1;
        field.partner = elements[1 - i];
    }
    return true;
}

bool dbs_free_fields(Document& document, const std::vector<int>& elements)
{
    if (!are_two_fields(document, elements))
        return false;
    end_pairs_of(document, elements);
    for (const int index : elements)
        document.elements()[index].set_state(state_stands_alone, true);
    return true;
}

bool dbs_keep_proportions(Document& document, const std::vector<int>& elements, bool keep)
{
    return change_fields(document, elements, [&](ElementRecord& field) {
        const bool suits = dbs_is_picture_field(document.database.field_name(field.db_table));
        if (suits)
            field.set_keeps_proportions(keep);
        return suits;
    });
}
