#include "barcode_dialogs/barcode_maker.h"

#include <algorithm>

#include "barcode/barcode_element.h"
#include "barcode/check_characters.h"
#include "barcode/linear_encoders.h"
#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/message.h"
#include "ui/questions.h"

// ---- Text to data and back

// The set that was asked for when it has all characters, else set B: the barcode always says what was typed.
static std::string code128_data(const std::string& text, char set)
{
    if (set == 'C' && bc_is_digits(text) && text.size() % 2 == 0) {
        std::string data(1, code128_start_c);
        for (size_t pair = 0; pair < text.size(); pair += 2)
            data += static_cast<char>((text[pair] - '0') * 10 + text[pair + 1] - '0' + 32);
        return data;
    }
    const bool small_letters = std::any_of(text.begin(), text.end(), [](char c) { return c >= 96; });
    return (set == 'A' && !small_letters ? code128_start_a : code128_start_b) + text;
}

static std::string code128_text(const std::string& data)
{
    if (data[0] != code128_start_c)
        return data.substr(1);
    std::string digits;
    for (const char code : data.substr(1)) {
        const int value = static_cast<unsigned char>(code) - 32;
        digits += {static_cast<char>('0' + value / 10 % 10), static_cast<char>('0' + value % 10)};
    }
    return digits;
}

// Texts of database fields may bring their own start and stop letter.
static std::string codabar_data(const std::string& text, char start_stop)
{
    const auto is_end = [](char c) { return c >= 'A' && c <= 'D'; };
    return text.size() > 2 && is_end(text.front()) && is_end(text.back()) ? text : start_stop + text + start_stop;
}

static size_t digits_of(Symbology symbology)  // 0 = any number
{
    switch (symbology) {
    case Symbology::ean13:
        return 12;
    case Symbology::ean8:
        return 7;
    case Symbology::upc_a:
        return 11;
    case Symbology::upc_e:
        return 6;
    default:
        return 0;
    }
}

// Scanners and tables also give the check digit, which the barcode gets by itself.
static std::string without_check_digit(Symbology symbology, const std::string& text)
{
    const size_t digits = digits_of(symbology);
    if (symbology == Symbology::upc_e)  // whose first digit is always the same
        return text.size() == 8 && text.back() == bc_check_upc_e(text.substr(0, 7)) ? text.substr(1, digits) : text;
    const bool has_check_digit = digits > 0 && text.size() == digits + 1 && bc_is_digits(text) &&
                                 text.back() == bc_check_modulo10(text.substr(0, digits));
    return has_check_digit ? text.substr(0, digits) : text;
}

std::optional<ElementRecord> bc_build_element(const BarcodeRequest& request, ElementRecord element)
{
    const Symbology symbology = request.symbology;
    const std::string text = without_check_digit(symbology, request.text);
    const size_t digits = digits_of(symbology);
    if (text.empty() || (digits > 0 && text.size() != digits))
        return std::nullopt;
    const bool in_pairs = symbology == Symbology::code25 || symbology == Symbology::code25_industrial;
    if (in_pairs && (text.size() + request.check_digit) % 2)
        return std::nullopt;
    if (symbology == Symbology::code128 && text.find_first_not_of(code128_characters) != std::string::npos)
        return std::nullopt;  // its control codes lie where Windows has the euro sign and quotation marks

    std::string data = text;
    if (symbology == Symbology::codabar)
        data = codabar_data(text, request.start_stop);
    else if (symbology == Symbology::code128)
        data = code128_data(text, request.start_stop);
    else if (symbology == Symbology::upc_e)
        data = "0" + text;
    const auto symbol = bc_encode(symbology, data, {.check_digit = request.check_digit, .addon = request.addon});
    if (!symbol)
        return std::nullopt;

    element.kind = ElementKind::barcode;
    element.set_variant(0);
    element.text = bc_symbology_name(symbology);
    element.source = symbol->data;
    element.set_barcode_options(request.show_text, request.check_digit, !request.show_start_stop);
    element.charset = !request.addon.empty();
    element.face_name = request.addon;
    element.style_flags &= style_mirrored;  // it stays as the others on a mirrored label
    return element;
}

BarcodeRequest bc_request_of(const ElementRecord& barcode)
{
    const std::string& data = barcode.source;
    BarcodeRequest request = {.symbology = bc_find_symbology(barcode.text).value_or(Symbology::ean13),
                              .text = data,
                              .check_digit = barcode.has_check_digit(),
                              .show_text = barcode.shows_barcode_text(),
                              .show_start_stop = !barcode.hides_start_stop()};
    auto drop_last = [&](size_t count) {
        request.text.resize(request.text.size() - std::min(count, request.text.size()));
    };
    switch (request.symbology) {
    case Symbology::ean13:
        if (barcode.charset == 1)
            request.addon = barcode.face_name;
        [[fallthrough]];
    case Symbology::ean8:
    case Symbology::upc_a:
        request.text = data.substr(0, digits_of(request.symbology));
        break;
    case Symbology::upc_e:
        request.text = data.size() > 1 ? data.substr(1, 6) : std::string();
        break;
    case Symbology::codabar:
        if (data.size() < 2)
            break;
        request.start_stop = data[0];
        request.text = data.substr(1);
        drop_last(1 + request.check_digit);
        break;
    case Symbology::code128:
        drop_last(request.check_digit);
        if (request.text.empty())
            break;
        request.start_stop = data[0] == code128_start_a ? 'A' : data[0] == code128_start_c ? 'C' : 'B';
        request.text = code128_text(request.text);
        break;
    case Symbology::code93:
        drop_last(request.check_digit ? 2 : 0);
        break;
    default:
        drop_last(request.check_digit);
    }
    return request;
}

// ---- Size and place

// Room for an element along and across its bars, label units
static SIZE available(const Scene& scene, bool upright)
{
    const RECT room = geo_get_room_for_new(scene.document, geo_unit_view(scene.document));
    return upright ? SIZE{width_of(room), height_of(room)} : SIZE{height_of(room), width_of(room)};
}

static bool take_size(ElementRecord& element, SIZE room, double magnification)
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
    element.box_width = static_cast<int16_t>(size.cx), element.box_height = static_cast<int16_t>(size.cy);
    element.size_kept = 1;
    return true;
}

bool bc_size_element(const Scene& scene, ElementRecord& element, double magnification)
{
    return take_size(element, available(scene, element.angle % 180 == 0), magnification);
}

bool bc_place_new_element(const Scene& scene, ElementRecord& element, double magnification)
{
    element.angle = 0;
    if (!take_size(element, available(scene, scene.view.is_upright()), magnification))
        return false;
    canvas_place_new_element(element);
    return true;
}

// ---- On the open label

static int complaint(Symbology symbology)  // 0 = none
{
    switch (symbology) {
    case Symbology::ean13:
        return txt::barcode_ean_13_ist_12_stellig;
    case Symbology::ean8:
        return txt::barcode_ean_8_ist_7_stellig;
    case Symbology::code25:
    case Symbology::code25_industrial:
        return txt::barcode_code_2_5_braucht_eine_gerade;
    default:
        return 0;
    }
}

static ElementRecord element_at(std::optional<int> index)
{
    return index ? g_open.document.elements()[*index] : ElementRecord();
}

bool bc_put_element(HWND owner, ElementRecord element, std::optional<int> in_place)
{
    const Scene scene = g_open.scene();
    const ElementRecord before = element_at(in_place);
    if (in_place)
        geo_set_seen_place(scene, element, geo_get_seen_place(scene, before));
    if (!(in_place ? geo_bring_onto_label(scene, before, element) : geo_bring_onto_label(scene, element))) {
        ui_error(owner, txt::passt_nicht_komplett_auf_die_11500);
        return false;
    }
    if (!in_place)
        return canvas_insert_element(std::move(element));
    canvas_change_element(*in_place, std::move(element));
    return true;
}

static bool put(HWND owner, ElementRecord element, double magnification, std::optional<int> in_place)
{
    const Scene scene = g_open.scene();
    const bool keeps_size = in_place && ui_ask_yes_no(owner, txt::soll_die_groesse_beibehalten_werden, txt::hinweis);
    const bool fits = keeps_size || (in_place ? bc_size_element(scene, element, magnification)
                                              : bc_place_new_element(scene, element, magnification));
    if (!fits) {
        ui_error(owner, txt::barcode_passt_nicht_in_das_fenster);
        return false;
    }
    return bc_put_element(owner, std::move(element), in_place);
}

bool bc_make_element(HWND owner, const BarcodeRequest& request, std::optional<int> in_place)
{
    if (auto element = bc_build_element(request, element_at(in_place)))
        return put(owner, std::move(*element), request.magnification, in_place);
    if (const int text = complaint(request.symbology))
        ui_error(owner, text);
    else
        MessageBeep(0);
    return false;
}

double bc_magnification_for_cd(const ElementRecord& circular)
{
    const auto symbol = bc_element_symbol(circular);
    const double cd_size = circular.source.size() > 4 ? 142 : 170;
    return symbol ? cd_size / symbol->width : 0;
}

bool bc_make_circular_element(HWND owner, const CircularRequest& request, std::optional<int> in_place)
{
    ElementRecord element = element_at(in_place);
    element.kind = ElementKind::barcode;
    element.set_variant(0);
    element.text = bc_symbology_name(request.in_halves ? Symbology::arc_mixed : Symbology::code25_arc);
    element.source = request.digits;
    if (request.check_digit && !request.in_halves)
        element.source += bc_check_modulo10(request.digits);
    element.set_barcode_options(request.show_text, request.check_digit && !request.in_halves, false);
    bc_set_arc_geometry(element, request.in_halves ? ArcGeometry{64, 90, 220} : request.geometry);

    if (!bc_element_symbol(element)) {
        MessageBeep(0);
        return false;
    }
    const double magnification = request.for_cd ? bc_magnification_for_cd(element) : 0;
    return put(owner, std::move(element), magnification, in_place);
}
