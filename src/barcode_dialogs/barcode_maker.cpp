#include "barcode_dialogs/barcode_maker.h"

#include "barcode/barcode_size.h"
#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "geometry/element_size.h"
#include "geometry/label_shape.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "geometry/turning.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/questions.h"

bool bc_place_new_element(const Scene& scene, ElementRecord& element, double magnification)
{
    element.angle = 0;
    if (!bc_size_element(element, geo_get_room_along(scene.document, scene.view.orientation), magnification))
        return false;
    canvas_place_new_element(element);
    return true;
}

static ElementRecord element_at(std::optional<int> index)
{
    return index ? g_open.document.elements()[*index] : ElementRecord();
}

// It begins where the element that is there is seen and grows towards where there is room. False: it is larger than the
// label, nothing has changed, and the user was told.
static bool put_on_label(HWND owner, ElementRecord element, std::optional<int> in_place)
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

static bool put(HWND owner, ElementRecord element, const BarcodeRequest& request, std::optional<int> in_place)
{
    const double magnification = request.for_cd ? bc_magnification_for_cd(element) : request.magnification;
    const Scene scene = g_open.scene();
    const SIZE room = geo_get_room_along(scene.document, element.angle);
    const bool keeps_size = in_place && request.magnification == 0 &&  // else he has just said how large
                            ui_ask_yes_no(owner, txt::soll_die_groesse_beibehalten_werden, txt::hinweis);
    const bool fits = keeps_size || (in_place ? bc_size_element(element, room, magnification)
                                              : bc_place_new_element(scene, element, magnification));
    if (!fits) {
        ui_error(owner, txt::barcode_passt_nicht_in_das_fenster);
        return false;
    }
    return put_on_label(owner, std::move(element), in_place);
}

std::optional<std::string> bc_ask_for_whole_number(HWND owner, Symbology symbology, const std::string& typed)
{
    const auto whole = bc_with_lost_zeros(symbology, typed);
    if (!whole || typed.size() != bc_row(symbology).digits)
        return whole.value_or(typed);
    const std::string longer = typed + bc_row(symbology).check(typed);
    const bool is_german = typed.starts_with('4');  // American numbers that begin so are never sold to others
    switch (ui_ask_yes_no_cancel(owner, fill_in(txt::ist_die_letzte_ziffer_die_pruefziffer, {typed, *whole, longer}),
                                 txt::barcode_32642, is_german)) {
    case Answer::yes:
        return whole;
    case Answer::no:
        return typed;
    case Answer::cancel:
        break;
    }
    return std::nullopt;
}

bool bc_tell_wrong_check_digit(HWND owner, Symbology symbology, const std::string& typed)
{
    const std::string number = bc_suit_text(symbology, typed);
    const char digit = bc_check_digit_of(symbology, number);
    if (!digit || bc_is_proven(symbology, number))
        return false;
    ui_error(owner, fill_in(txt::pruefziffer_passt_nicht, {std::string(1, digit)}));
    return true;
}

bool bc_make_element(HWND owner, const BarcodeRequest& request, std::optional<int> in_place)
{
    if (auto element = bc_build_element(request, element_at(in_place)))
        return put(owner, std::move(*element), request, in_place);
    const int complaint = bc_row(request.symbology).complaint;
    if (!bc_tell_wrong_check_digit(owner, request.symbology, request.text))
        ui_error(owner, complaint ? complaint : txt::fehler_beim_erzeugen_des_barcode);
    return false;
}

// Whoever has made a symbol larger or smaller gets the changed one so, too.
static void keep_enlargement(const ElementRecord& before, ElementRecord& element)
{
    if (!before.bitmap)
        return;
    const SIZE size = geo_get_unturned_picture_size(before);
    geo_set_picture_size(element, {MulDiv(element.bitmap.width(), size.cx, before.bitmap.width()),
                                   MulDiv(element.bitmap.height(), size.cy, before.bitmap.height())});
}

bool bc_make_pdf417_element(HWND owner, const Pdf417Request& request, std::optional<int> in_place)
{
    const ElementRecord before = element_at(in_place);
    auto element = bc_build_pdf417(request, before);
    if (!element) {
        ui_message(owner, txt::fehler_beim_erzeugen_des_pdf_417, "PDF 417", MB_OK | MB_ICONWARNING);
        return false;
    }
    if (in_place)
        keep_enlargement(before, *element);
    else
        canvas_place_new_element(*element);
    element->right = element->left + element->box_width;
    element->bottom = element->top + element->box_height;
    return put_on_label(owner, std::move(*element), in_place);
}
