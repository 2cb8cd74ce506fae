#include "barcode/barcode_request.h"

#include <algorithm>

#include "barcode/barcode_element.h"
#include "barcode/check_characters.h"
#include "support/text.h"

std::string bc_suit_text(Symbology symbology, std::string text)
{
    const std::string_view characters = bc_row(symbology).characters;
    for (const char separator : {' ', '-'})
        if (characters.find(separator) == std::string_view::npos)
            std::erase(text, separator);
    if (characters.find('a') == std::string_view::npos)
        std::ranges::transform(text, text.begin(),
                               [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
    return text;
}

char bc_check_digit_of(Symbology symbology, std::string_view number)
{
    const SymbologyRow& row = bc_row(symbology);
    const size_t before = row.first_digit.size() + row.digits;
    const bool is_whole = row.digits > 0 && number.size() == before + 1 && number.starts_with(row.first_digit);
    return is_whole ? row.check(number.substr(0, before)) : '\0';
}

bool bc_is_proven(Symbology symbology, std::string_view number)
{
    const char digit = bc_check_digit_of(symbology, number);
    return digit && number.back() == digit;
}

std::string bc_without_check_digit(Symbology symbology, std::string_view number)
{
    const SymbologyRow& row = bc_row(symbology);
    return std::string(bc_is_proven(symbology, number) ? number.substr(row.first_digit.size(), row.digits) : number);
}

std::string bc_with_check_digit(Symbology symbology, const std::string& text)
{
    const SymbologyRow& row = bc_row(symbology);
    const std::string number = std::string(row.first_digit) + text;
    return row.digits > 0 && text.size() == row.digits ? number + row.check(number) : text;
}

std::optional<std::string> bc_with_lost_zeros(Symbology symbology, const std::string& number, size_t most)
{
    const SymbologyRow& row = bc_row(symbology);
    const size_t whole = row.first_digit.size() + row.digits + 1;
    const bool has_all_but_check = number.size() == row.digits && symbology != Symbology::ean13;
    if (row.digits == 0 || has_all_but_check || number.size() >= whole || number.size() + most < whole)
        return std::nullopt;
    std::string padded = std::string(whole - number.size(), '0') + number;
    return bc_is_proven(symbology, padded) ? std::optional(std::move(padded)) : std::nullopt;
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
    const std::string typed = trimmed(request.text);  // nobody sees blanks at its ends, as spreadsheets have them
    std::string text = bc_without_check_digit(request.symbology, bc_suit_text(request.symbology, typed));
    if (text.empty() || (row.digits > 0 && text.size() != row.digits))
        return {};
    if (row.in_pairs && (text.size() + request.check_digit) % 2) {
        const char last = text.back();
        text.pop_back();
        if (!request.check_digit || bc_check_modulo10(text) != last)  // else it has its check digit, as cartons do
            return {};
    }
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
    element.set_half_circle(0);  // of the text that it was
    element.set_barcode(row.name, symbol->data);
    element.set_barcode_options(request.show_text, request.check_digit, !request.show_start_stop && !row.is_circular);
    element.set_addon(request.addon);
    element.style_flags &= style_mirrored;  // it stays as the others on a mirrored label
    if (row.is_circular)
        bc_set_arc_geometry(element, request.geometry);
    return element;
}

BarcodeRequest bc_request_of(const ElementRecord& barcode)
{
    const std::string& data = barcode.barcode_data();
    BarcodeRequest request = {.symbology = bc_find_symbology(barcode.symbology_name()).value_or(Symbology::ean13),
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
    const SymbologyRow& row = bc_row(symbology);
    return {.symbology = symbology,
            .text = code,
            .start_stop = row.start ? row.start->shortest : '\0',
            .check_digit = !row.check_is_optional};
}
