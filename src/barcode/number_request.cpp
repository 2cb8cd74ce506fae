#include "barcode/number_request.h"

#include "barcode/barcode_element.h"
#include "barcode/barcode_request.h"
#include "barcode/check_characters.h"
#include "barcode/circular.h"
#include "barcode/series.h"
#include "strings_main.h"
#include "text/new_text.h"

ElementRecord ser_build_number(const NumberSeriesRequest& request, ElementRecord element, int orientation)
{
    const bool was_barcode = element.is_barcode(), was_arc = was_barcode && element.series_type() == series_code25_arc;
    if (element.kind == ElementKind::barcode)
        element.set_font(text_new_element("").font());  // it had none
    element.kind = ElementKind::running_number;
    element.set_series_type(request.type);
    const bool digits_only = ser_has_fixed_digits(request.type);
    const std::string before = digits_only ? "" : request.prefix, behind = digits_only ? "" : request.suffix;
    element.set_texts_beside_number(before, behind);
    element.set_number(request.first);
    element.text = before + request.first + behind;
    element.series_count = request.count;
    element.series_step = request.step;
    if (const auto symbology = ser_symbology(request.type)) {
        const StartCharacters* start = bc_row(*symbology).start;
        const bool hides_start = start && !start->are_readable;
        element.set_barcode_options(request.show_text, request.check_digit, hides_start);
        const int angle = element.arc_amount != 0 ? orientation : element.angle;
        element.angle = angle / 90 * 90;
        element.arc_amount = 0;
    } else if (was_barcode) {
        element.clear_options();
    }
    if (request.geometry || (was_arc && request.type != series_code25_arc))
        bc_set_arc_geometry(element, request.geometry.value_or(ArcGeometry()));
    return element;
}

int ser_find_complaint(const Document& document, const ElementRecord& first)
{
    ElementRecord last = first;
    ser_advance_element(document, last, first.series_count - 1);
    const auto symbology = ser_symbology(first.series_type());
    for (const ElementRecord* element : {&first, static_cast<const ElementRecord*>(&last)}) {
        const size_t wanted = ser_digits_wanted(first.series_type()).value_or(first.number().size());
        if (ser_has_fixed_digits(first.series_type()) &&
            (!bc_is_digits(element->number()) || element->number().size() != wanted))
            return bc_row(*symbology).complaint ? bc_row(*symbology).complaint : txt::kann_bitmap_nicht_erzeugen;
        if (symbology && !bc_element_symbol(*element))
            return txt::kann_bitmap_nicht_erzeugen;
    }
    return 0;
}

// "Ticket 0147 (Halle)" says what "0147" says. One or two digits may be an amount there.
static size_t find_among_words(const std::string& text, const std::string& said)
{
    const auto is_in_word = [&](size_t at) { return at < text.size() && IsCharAlphaNumericA(text[at]); };
    const size_t at = said.size() < 3 ? std::string::npos : text.find(said);
    const bool is_alone = at != std::string::npos && !is_in_word(at - 1) && !is_in_word(at + said.size());
    return is_alone ? at : std::string::npos;
}

std::optional<ElementRecord> ser_count_with(const Document& document, const ElementRecord& series,
                                            const ElementRecord& element)
{
    const bool is_barcode = element.kind == ElementKind::barcode;
    if (series.kind != ElementKind::running_number || series.number().empty() ||
        (!is_barcode && element.kind != ElementKind::text))
        return std::nullopt;
    const BarcodeRequest barcode = is_barcode ? bc_request_of(element) : BarcodeRequest{.text = element.text};
    const int type = is_barcode ? bc_row(barcode.symbology).series : series_text;
    if (!type || !barcode.addon.empty())
        return std::nullopt;
    NumberSeriesRequest request = {.type = type,
                                   .first = series.number(),
                                   .step = series.series_step,
                                   .count = series.series_count,
                                   .show_text = barcode.show_text,
                                   .check_digit = barcode.check_digit};
    if (is_barcode && bc_row(barcode.symbology).is_circular)
        request.geometry = barcode.geometry;
    if (barcode.text != request.first) {
        const auto suited = [&](const std::string& text) {
            return is_barcode ? bc_suit_text(barcode.symbology, text) : text;
        };
        request.prefix = suited(series.text_before_number()), request.suffix = suited(series.text_behind_number());
        const std::string said = request.prefix + request.first + request.suffix;
        if (const size_t at = find_among_words(barcode.text, said); !is_barcode && at != std::string::npos) {
            request.prefix.insert(0, barcode.text, 0, at);
            request.suffix.append(barcode.text, at + said.size());
        }
    }
    ElementRecord counting = ser_build_number(request, element);
    counting.link_number = series.link_number;
    const bool says_same = counting.text == barcode.text && !ser_find_complaint(document, counting);
    return says_same ? std::optional(std::move(counting)) : std::nullopt;
}
