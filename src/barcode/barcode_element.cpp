#include "barcode/barcode_element.h"

#include "barcode/barcode_text.h"
#include "barcode/check_characters.h"
#include "barcode/circular.h"
#include "barcode/linear_encoders.h"
#include "barcode/series_type.h"

namespace {
struct BarcodeContent {
    Symbology symbology;
    std::string data;
    bool add_check_digit;
};
}  // namespace

// Running numbers are stored as people read them.
static std::string with_start_stop(Symbology symbology, const std::string& text)
{
    if (symbology == Symbology::code128)
        return code128_start_b + text;
    return symbology == Symbology::codabar ? "A" + text + "A" : text;
}

static std::optional<BarcodeContent> content_of(const ElementRecord& element)
{
    if (element.kind == ElementKind::barcode)
        if (const auto symbology = bc_find_symbology(element.text))
            return BarcodeContent{*symbology, element.source, false};  // its data has the check characters
    if (element.kind == ElementKind::running_number)
        if (const auto symbology = ser_symbology(element.sub_kind); symbology && !element.text.empty())
            return BarcodeContent{*symbology, with_start_stop(*symbology, element.text), element.has_check_digit()};
    return std::nullopt;
}

static std::string addon_of(const ElementRecord& element)
{
    return element.kind == ElementKind::barcode && element.charset == 1 ? element.face_name : std::string();
}

static std::optional<BarSymbol> encode(const ElementRecord& element, const BarcodeContent& content)
{
    const std::string& data = content.data;
    if (content.symbology == Symbology::arc_mixed)
        return bc_draw_arc_mixed(data);
    if (content.symbology == Symbology::code25_arc)
        return bc_draw_code25_arc(content.add_check_digit ? data + bc_check_modulo10(data) : data,
                                  bc_arc_geometry(element));
    return bc_encode(content.symbology, data,
                     {.check_digit = content.add_check_digit,
                      .room_for_text = element.shows_barcode_text(),
                      .addon = addon_of(element)});
}

std::optional<BarSymbol> bc_element_symbol(const ElementRecord& element)
{
    const auto content = content_of(element);
    if (!content || content->data.empty())
        return std::nullopt;
    auto symbol = encode(element, *content);
    if (symbol && element.shows_barcode_text())
        bc_add_readable_text(*symbol, content->symbology,
                             {.has_check_digit = element.has_check_digit(),
                              .hides_start_stop = element.hides_start_stop(),
                              .addon = addon_of(element)});
    return symbol;
}
