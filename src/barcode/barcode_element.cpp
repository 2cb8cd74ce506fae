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
    const std::string addon = element.kind == ElementKind::barcode ? element.addon() : std::string();
    auto symbol = bc_encode(content->symbology, content->data,
                            {.check_digit = content->add_check_digit,
                             .room_for_text = element.shows_barcode_text(),
                             .addon = addon,
                             .geometry = bc_arc_geometry(element)});
    if (symbol && element.shows_barcode_text())
        bc_row(content->symbology)
            .add_text(*symbol, {.has_check_digit = element.has_check_digit(),
                                .hides_start_stop = element.hides_start_stop(),
                                .addon = addon});
    return symbol;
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
