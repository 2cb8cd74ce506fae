#include "barcode/barcode_request.h"

#include <algorithm>

#include "barcode/barcode_element.h"

// Scanners and tables also give the check digit, which the barcode gets by itself.
static std::string without_check_digit(const SymbologyRow& row, const std::string& text)
{
    const size_t whole = row.first_digit.size() + row.digits;
    const bool has_check_digit = row.digits > 0 && text.size() == whole + 1 && text.starts_with(row.first_digit) &&
                                 text.back() == row.check(std::string_view(text).substr(0, whole));
    return has_check_digit ? text.substr(row.first_digit.size(), row.digits) : text;
}

std::string bc_data_of(Symbology symbology, const std::string& text, char start_stop)
{
    const SymbologyRow& row = bc_row(symbology);
    if (row.start)
        return row.start->data_of(text, start_stop ? start_stop : row.start->usual);
    return std::string(row.first_digit) + text;
}

static std::string data_of(const BarcodeRequest& request)
{
    const SymbologyRow& row = bc_row(request.symbology);
    const std::string text = without_check_digit(row, request.text);
    if (text.empty() || (row.digits > 0 && text.size() != row.digits) ||
        (row.in_pairs && (text.size() + request.check_digit) % 2))
        return {};
    return bc_data_of(request.symbology, text, request.start_stop);
}

std::optional<ElementRecord> bc_build_element(const BarcodeRequest& request, ElementRecord element)
{
    const SymbologyRow& row = bc_row(request.symbology);
    const auto symbol =
        bc_encode(request.symbology, data_of(request),
                  {.check_digit = request.check_digit, .addon = request.addon, .geometry = request.geometry});
    if (!symbol)
        return std::nullopt;

    element.kind = ElementKind::barcode;
    element.set_variant(0);
    element.text = row.name;
    element.source = symbol->data;
    element.set_barcode_options(request.show_text, request.check_digit, !request.show_start_stop && !row.is_circular);
    element.set_addon(request.addon);
    element.style_flags &= style_mirrored;  // it stays as the others on a mirrored label
    if (row.is_circular)
        bc_set_arc_geometry(element, request.geometry);
    return element;
}

BarcodeRequest bc_request_of(const ElementRecord& barcode)
{
    const std::string& data = barcode.source;
    BarcodeRequest request = {.symbology = bc_find_symbology(barcode.text).value_or(Symbology::ean13),
                              .check_digit = barcode.has_check_digit(),
                              .show_text = barcode.shows_barcode_text(),
                              .show_start_stop = !barcode.hides_start_stop(),
                              .addon = barcode.addon()};
    const SymbologyRow& row = bc_row(request.symbology);
    if (row.is_circular)
        request.geometry = bc_arc_geometry(barcode);
    if (data.empty())
        return request;
    if (row.start) {
        request.start_stop = row.start->choice_of(data);
        request.text = row.start->text_of(data, request.check_digit);
    } else {
        const size_t first = row.first_digit.size(), checks = request.check_digit ? row.check_characters : 0;
        request.text = data.substr(std::min(first, data.size()));
        request.text.resize(row.digits ? std::min(row.digits, request.text.size())
                                       : request.text.size() - std::min(checks, request.text.size()));
    }
    return request;
}

BarcodeRequest bc_request_for_code(Symbology symbology, const std::string& code)
{
    return {.symbology = symbology, .text = code, .check_digit = !bc_row(symbology).check_is_optional};
}

// ---- Size

bool bc_size_element(ElementRecord& element, SIZE room, double magnification)
{
    const auto symbol = bc_element_symbol(element);
    if (!symbol)
        return false;
    const double factor = magnification > 0 ? magnification : 1;
    SIZE size = {static_cast<LONG>(symbol->width * factor), static_cast<LONG>(symbol->height * factor)};
    const bool too_wide = size.cx + 3 > room.cx, too_high = size.cy + 3 > room.cy;
    if (magnification > 0 && (too_wide || too_high))
        return false;
    if (too_wide)
        size.cx = std::max<LONG>(room.cx - 3, 1);
    if (too_high)
        size.cy = std::max<LONG>(room.cy - 3, 1);
    if (!symbol->rings.empty())  // they stay round
        size.cx = size.cy = std::min(size.cx, size.cy);
    element.box_width = size.cx, element.box_height = size.cy;
    element.size_kept = 1;
    return true;
}

double bc_magnification_for_cd(const ElementRecord& circular)
{
    const auto symbol = bc_element_symbol(circular);
    const double cd_size = circular.source.size() > 4 ? 142 : 170;
    return symbol ? cd_size / symbol->width : 0;
}
