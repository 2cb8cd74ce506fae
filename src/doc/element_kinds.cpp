#include "doc/element_kinds.h"

#include <algorithm>

#include "doc/complete_elements.h"
#include "doc/element_record.h"
#include "strings_main.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/command_numbers.h"

KindRow doc_kind_row(ElementKind kind)
{
    using Element = StoredElement;
    constexpr uint32_t picture = trait_picture | trait_stretches | trait_input_field;
    constexpr uint32_t line = trait_line | trait_font | trait_gradient | trait_turns_freely;

    switch (kind) {
    case ElementKind::old_picture:
    case ElementKind::db_picture:
    case ElementKind::picture:
        return {txt::bild, &Element::source, command_change_picture,
                picture | trait_file | trait_turns_freely | trait_edited_picture};
    case ElementKind::symbol:
        return {txt::bild, &Element::source, command_change_picture, picture | trait_turns_freely};
    case ElementKind::pdf417:
        return {txt::pdf_417, &Element::memo, command_pdf417,
                picture | trait_file | trait_long_content | trait_becomes_barcode};
    case ElementKind::cut_picture:
        return {txt::beschnittenes_bild, &Element::source, command_change_picture,
                trait_cut_picture | trait_file | trait_edited_picture, refuses_turned_copies};
    case ElementKind::polygon_picture:
        return {txt::freigestelltes_bild, &Element::source, command_change_picture,
                trait_cut_picture | trait_file | trait_edited_picture,
                refuses_turned_copies | refuses_place | refuses_size};
    case ElementKind::shape:
        return {txt::linie_kreis_rechteck, nullptr, command_lines, trait_drawn | trait_stretches, refuses_angle};
    case ElementKind::polygon:
        return {txt::polygon, nullptr, command_lines, trait_drawn | trait_gives_size, refuses_place};
    case ElementKind::text:
        return {txt::text_32955, &Element::text, command_text,
                line | trait_char_colors | trait_stretches | trait_gives_size | trait_stays_centred |
                    trait_input_field | trait_becomes_series | trait_becomes_shape | trait_replaced_text};
    case ElementKind::barcode:
        return {txt::barcode_32642, &Element::source, command_barcode,
                trait_barcode | trait_gives_size | trait_input_field | trait_becomes_barcode};
    case ElementKind::running_number:
        return {txt::laufende_nummer, &Element::text, command_barcode_series,
                line | trait_barcode | trait_series | trait_stays_centred | trait_becomes_series, refuses_library};
    case ElementKind::register_series:
        return {txt::register_serie, &Element::text, 0, line | trait_series, refuses_library};
    case ElementKind::month_series:
        return {txt::monat_serien, &Element::text, 0, line | trait_series, refuses_library};
    case ElementKind::year:
        return {txt::jahrgang, &Element::text, command_year,
                line | trait_series | trait_char_colors | trait_stays_centred | trait_replaced_text, refuses_library};
    case ElementKind::text_shape:
        return {txt::text_in_form, &Element::text, 0,
                trait_font | trait_gradient | trait_turns_freely | trait_gives_size | trait_becomes_shape |
                    trait_replaced_text,
                refuses_turned_copies | refuses_place | refuses_size};
    case ElementKind::text_box:
        return {txt::textbox, &Element::source, command_text,
                trait_font | trait_long_content | trait_stays_centred | trait_input_field,
                refuses_mirroring | refuses_turned_copies | refuses_library};
    case ElementKind::db_field:
        return {txt::datenbankfeld, &Element::text, 0,
                trait_table_value | trait_font | trait_char_colors | trait_turns_freely | trait_gives_size,
                refuses_mirroring | refuses_place | refuses_library};
    case ElementKind::edit_box:
        return {txt::eingabefeld, &Element::source, 0, trait_edit_box | trait_font,
                refuses_mirroring | refuses_turned_copies | refuses_angle | refuses_library};
    case ElementKind::db_edit_box:
        return {txt::eingabefeld, &Element::source, 0, trait_edit_box | trait_table_value | trait_font,
                refuses_mirroring | refuses_turned_copies | refuses_angle | refuses_library};
    case ElementKind::memo:  // lies unseen among the others
        return {0, &Element::memo, 0, trait_long_content, refuses_library};
    }
    return {};
}

bool doc_kind_exists(ElementKind kind) { return doc_kind_row(kind).traits != 0; }

const std::string& doc_content(const ElementRecord& element)
{
    static const std::string none;
    const KindRow row = doc_kind_row(element.kind);
    return row.content ? element.*row.content : none;
}

std::string doc_summary(const ElementRecord& element)
{
    const KindRow row = doc_kind_row(element.kind);
    const bool is_box = element.kind == ElementKind::text_box && !trimmed(element.box_text()).empty();
    if (!row.content || (row.traits & trait_long_content && !is_box))
        return ui_string(row.name);
    if (element.has_picture())
        return app_get_file_name(doc_content(element));
    constexpr size_t most_letters = 40;
    std::string content = element.is_barcode() && g_element_engines.barcode_text
                              ? g_element_engines.barcode_text(element)
                              : doc_content(element);
    if (is_box) {  // its lines as one
        content = trimmed(content);
        std::erase(content, '\r');
        std::ranges::replace(content, '\n', ' ');
    }
    return content.size() <= most_letters ? content : trimmed(content.substr(0, most_letters)) + " ...";
}
