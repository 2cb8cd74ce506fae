#include "barcode/barcode_element.h"

#include "barcode/barcode_request.h"
#include "barcode/series_type.h"

namespace {
struct BarcodeContent {
    Symbology symbology;
    std::string data;
    bool add_check_digit;
};
}  // namespace

static std::optional<BarcodeContent> content_of(const ElementRecord& element)
{
    if (element.kind == ElementKind::barcode)
        if (const auto symbology = bc_find_symbology(element.symbology_name()))
            return BarcodeContent{*symbology, element.barcode_data(), false};  // its data has the check characters
    if (element.kind == ElementKind::running_number)                           // stored as people read it
        if (const auto symbology = ser_symbology(element.series_type()); symbology && !element.text.empty())
            return BarcodeContent{*symbology, bc_data_of(*symbology, element.text), element.has_check_digit()};
    return std::nullopt;
}

std::optional<Symbology> bc_element_symbology(const ElementRecord& element)
{
    const auto content = content_of(element);
    return content ? std::optional(content->symbology) : std::nullopt;
}

std::optional<BarSymbol> bc_element_symbol(const ElementRecord& element)
{
    const auto content = content_of(element);
    if (!content)
        return std::nullopt;
    return bc_encode(content->symbology, content->data,
                     {.check_digit = content->add_check_digit,
                      .show_text = element.shows_barcode_text(),
                      .has_check = element.has_check_digit(),
                      .hide_start_stop = element.hides_start_stop(),
                      .addon = element.kind == ElementKind::barcode ? element.addon() : std::string(),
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
