#include "barcode/barcode_element.h"

#include "barcode/barcode_request.h"
#include "barcode/series_type.h"

std::optional<Symbology> bc_element_symbology(const ElementRecord& element)
{
    if (element.kind == ElementKind::barcode)
        return bc_find_symbology(element.symbology_name());
    const bool is_number = element.kind == ElementKind::running_number && !element.text.empty();
    return is_number ? ser_symbology(element.series_type()) : std::nullopt;
}

std::optional<BarSymbol> bc_element_symbol(const ElementRecord& element)
{
    const auto symbology = bc_element_symbology(element);
    if (!symbology)
        return std::nullopt;
    // Numbers are stored as people read them, other data with its check characters.
    const bool is_number = element.kind == ElementKind::running_number;
    return bc_encode(*symbology, is_number ? bc_data_of(*symbology, element.text) : element.barcode_data(),
                     {.check_digit = is_number && element.has_check_digit(),
                      .show_text = element.shows_barcode_text(),
                      .has_check = element.has_check_digit(),
                      .hide_start_stop = element.hides_start_stop(),
                      .addon = is_number ? std::string() : element.addon(),
                      .geometry = bc_arc_geometry(element)});
}

std::string bc_readable_text(const ElementRecord& element)
{
    ElementRecord shown = element;
    shown.set_barcode_options(true, element.has_check_digit(), true);
    const auto symbol = bc_element_symbol(shown);
    if (!symbol || !symbol->rings.empty())
        return symbol ? symbol->data : std::string();
    std::string all;
    for (const BarSymbol::Text& text : symbol->texts)
        all += text.characters;
    return all;
}
