#include "barcode_dialogs/series_maker.h"

#include "barcode/barcode_element.h"
#include "barcode/check_characters.h"
#include "barcode_dialogs/barcode_maker.h"
#include "canvas/new_element.h"
#include "doc/live_change.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "strings_main.h"
#include "support/message.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "ui/questions.h"

static int complaint_about_digits(int type)
{
    return type == series_ean8    ? txt::barcode_ean_8_ist_7_stellig
           : type == series_ean13 ? txt::barcode_ean_13_ist_12_stellig
                                  : txt::barcode_code_2_5_braucht_eine_gerade;
}

static ElementRecord with_number(const NumberSeriesRequest& request, ElementRecord element)
{
    const bool was_barcode = element.is_barcode(), was_arc = was_barcode && element.sub_kind == series_code25_arc;
    element.kind = ElementKind::running_number;
    element.sub_kind = static_cast<int16_t>(request.type);
    element.prefix = request.prefix;
    element.text2 = request.suffix;
    element.source = request.first;
    element.text = request.prefix + request.first + request.suffix;
    element.series_count = static_cast<int16_t>(request.count);
    element.series_step = static_cast<int16_t>(request.step);
    if (request.type != series_text) {
        const bool hides_start = request.type == series_code128;
        element.set_barcode_options(request.show_text, request.check_digit, hides_start);
        const int angle = element.arc_amount != 0 ? g_open.view.orientation : element.angle;
        element.angle = static_cast<int16_t>(angle / 90 * 90);
        element.arc_amount = 0;
    } else if (was_barcode) {
        element.underline = element.strike_out = element.italic = 0;
    }
    if (request.geometry || (was_arc && request.type != series_code25_arc))
        bc_set_arc_geometry(element, request.geometry.value_or(ArcGeometry()));
    return element;
}

// The series begins where the element before it did. That is the place of a text, but not that of a turned barcode: its
// box lies there.
static void take_place_of(const Scene& scene, const ElementRecord& before, ElementRecord& element)
{
    if (before.is_plain_text() == element.is_plain_text())
        return;
    if (before.is_arc_text())
        return geo_set_seen_place(scene, element, geo_get_seen_place(scene, before));
    const ElementRecord& barcode = element.is_barcode() ? element : before;
    const SIZE size = {barcode.box_width, barcode.box_height};
    const RECT box = geo_get_bounds(geo_get_turned_corners({0, 0}, size, barcode.angle));
    const int way = element.is_barcode() ? 1 : -1;
    element.move_to({element.left + way * box.left, element.top + way * box.top});
}

// What is wrong with the first and the last number of a series; 0 = nothing
static int complaint(const ElementRecord& first)
{
    ElementRecord last = first;
    ser_advance_element(last, first.series_count - 1);
    const bool is_barcode = first.sub_kind != series_text;
    for (const ElementRecord* element : {&first, static_cast<const ElementRecord*>(&last)}) {
        const size_t wanted = ser_digits_wanted(first.sub_kind).value_or(first.source.size());
        if (ser_has_fixed_digits(first.sub_kind) &&
            (!bc_is_digits(element->source) || element->source.size() != wanted))
            return complaint_about_digits(first.sub_kind);
        if (is_barcode && !bc_element_symbol(*element))
            return txt::kann_bitmap_nicht_erzeugen;
    }
    return 0;
}

static bool keeps_size(HWND owner, const ElementRecord& before, const ElementRecord& element)
{
    if (before.kind != ElementKind::running_number || !ser_symbology(before.sub_kind))
        return false;
    return (before.sub_kind == element.sub_kind && before.text.size() == element.text.size()) ||
           ui_ask_yes_no(owner, txt::soll_die_groesse_beibehalten_werden, txt::hinweis);
}

static bool insert_and_spread(ElementRecord element)
{
    if (!canvas_insert_element(std::move(element)))
        return false;
    ser_spread_series(g_open.document, g_open.selection[0]);
    g_document_events.repaint();
    return true;
}

bool ser_make_number_series(HWND owner, const NumberSeriesRequest& request, std::optional<int> replaced)
{
    const Scene scene = g_open.scene();
    const ElementRecord before = replaced ? g_open.document.elements()[*replaced] : text_new_element("");
    ElementRecord element = with_number(request, before);
    bool has_room = true;
    if (request.type == series_text) {
        if (!replaced)
            canvas_place_new_text(element);
    } else if (!replaced) {
        has_room = bc_place_new_element(scene, element, request.for_cd ? bc_magnification_for_cd(element) : 0);
    } else if (!keeps_size(owner, before, element)) {
        has_room = bc_size_element(scene, element, 0);
    }
    if (replaced)
        take_place_of(scene, before, element);
    const int text = complaint(element);
    if (text || !has_room || !geo_bring_onto_label(scene, element)) {
        ui_error(owner, text ? text : txt::texte_passen_nicht_auf_die);
        return false;
    }

    const bool had_copies = before.kind == ElementKind::running_number;
    if (!had_copies)
        element.link_number = ser_free_link_number(g_open.document);
    if (!replaced)
        return insert_and_spread(std::move(element));
    LiveChange change;
    canvas_change_element(*replaced, std::move(element));
    ser_spread_series(g_open.document, g_open.selection[0]);
    change.keep();
    g_document_events.repaint();
    return true;
}

bool ser_make_text_series(ElementKind kind, int list, SeriesAlignment alignment)
{
    const Scene scene = g_open.scene();
    const TextList& texts = ser_text_list(kind, list);
    ElementRecord element = text_new_element(ser_build_placeholder(texts, alignment));
    element.kind = kind;
    element.sub_kind = static_cast<int16_t>(list);
    element.series_count = static_cast<int16_t>(texts.texts.size());
    element.underline = element.strike_out = 0;
    element.ref_a = alignment;
    element.set_state(state_centred, alignment == series_centred);
    element.set_state(state_centred_vertically, alignment == series_centred && !scene.view.is_upright());
    canvas_place_new_text(element);
    geo_bring_onto_label(scene, element);

    ElementRecord widest = element;
    widest.text = ser_widest_text(element);
    element.ref_b = static_cast<int16_t>(geo_measure_char_advances(scene, widest));
    element.link_number = ser_free_link_number(g_open.document);
    return insert_and_spread(std::move(element));
}
