#include "barcode_dialogs/barcode_maker.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "barcode/barcode_size.h"
#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "geometry/element_box.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"
#include "ui/questions.h"

// Of what readers would stumble over there. A frame or a picture round the whole place is its ground.
static std::optional<RECT> obstacle_at(const Scene& units, const RECT& place)
{
    for (const ElementRecord& element : units.document.elements()) {
        const RECT box = geo_get_exact_box(units, element);
        RECT common;
        if (!IntersectRect(&common, &box, &place))
            continue;
        const bool is_ground = !element.has_font() && !element.is_barcode() && EqualRect(&common, &place);
        if (!is_ground)
            return box;
    }
    return std::nullopt;
}

// How far it has to go to the right and down
static POINT way_to_free_place(const Scene& units, const RECT& room, const RECT& wanted)
{
    std::vector<LONG> columns = {wanted.left};
    for (const ElementRecord& element : units.document.elements())
        columns.push_back(geo_get_exact_box(units, element).right);
    std::ranges::sort(columns.begin() + 1, columns.end());
    for (const LONG column : columns) {
        RECT place = wanted;
        OffsetRect(&place, std::max(column - wanted.left, 0L), 0);
        while (place.right <= room.right && place.bottom <= room.bottom) {
            const auto obstacle = obstacle_at(units, place);
            if (!obstacle)
                return {place.left - wanted.left, place.top - wanted.top};
            OffsetRect(&place, 0, obstacle->bottom - place.top);
        }
    }
    return {};
}

void bc_find_room(const Scene& scene, ElementRecord& element)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    const RECT room = geo_get_room_for_new(scene.document, units);
    const RECT box = geo_get_exact_box({scene.document, units}, element);
    const SIZE size = {box.right - box.left, box.bottom - box.top};
    const auto [before, behind] = bc_white_beside(element);
    const auto within = [before, behind](int place, LONG first, LONG last) {
        const int begin = cut(std::ceil(first + before));
        return std::clamp(place, begin, std::max(cut(last - behind), begin));
    };
    LabelPoint place = geo_get_seen_place(scene, element);
    place.x = within(place.x, room.left, room.right - size.cx);
    if (element.kind == ElementKind::pdf417)
        place.y = within(place.y, room.top, room.bottom - size.cy);
    const LONG left = place.x - cut(std::ceil(before)), right = place.x + size.cx + cut(std::ceil(behind));
    // The white of the longest codes reaches beyond the label.
    const RECT wanted = {std::max(left, room.left), place.y, std::min(right, room.right), place.y + size.cy};
    const POINT way = way_to_free_place({scene.document, units}, room, wanted);
    geo_set_seen_place(scene, element, {place.x + way.x, place.y + way.y});
}

bool bc_place_new_element(const Scene& scene, ElementRecord& element, double magnification)
{
    element.angle = 0;
    if (!bc_size_element(element, geo_get_room_along(scene.document, scene.view.orientation), magnification))
        return false;
    canvas_place_new_element(element);
    bc_find_room(scene, element);
    return true;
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
    return bc_put_element(owner, std::move(element), in_place);
}

std::optional<std::string> bc_ask_for_whole_number(HWND owner, Symbology symbology, const std::string& typed)
{
    const auto whole = bc_with_lost_zeros(symbology, typed);
    if (!whole || typed.size() != bc_row(symbology).digits)
        return whole.value_or(typed);
    const std::string longer = typed + bc_row(symbology).check(typed);
    switch (ui_ask_yes_no_cancel(owner, fill_in(txt::ist_die_letzte_ziffer_die_pruefziffer, {typed, *whole, longer}),
                                 txt::barcode_32642)) {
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
    if (!bc_tell_wrong_check_digit(owner, request.symbology, request.text)) {
        if (const int text = bc_row(request.symbology).complaint)
            ui_error(owner, text);
        else
            MessageBeep(0);
    }
    return false;
}
