#include "barcode_dialogs/barcode_maker.h"

#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "geometry/label_shape.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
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
    const SIZE room = geo_get_room_along(scene.document, element.angle);
    const bool keeps_size = in_place && ui_ask_yes_no(owner, txt::soll_die_groesse_beibehalten_werden, txt::hinweis);
    const bool fits = keeps_size || (in_place ? bc_size_element(element, room, magnification)
                                              : bc_place_new_element(scene, element, magnification));
    if (!fits) {
        ui_error(owner, txt::barcode_passt_nicht_in_das_fenster);
        return false;
    }
    return bc_put_element(owner, std::move(element), in_place);
}

bool bc_make_element(HWND owner, const BarcodeRequest& request, std::optional<int> in_place)
{
    if (auto element = bc_build_element(request, element_at(in_place))) {
        const double magnification = request.for_cd ? bc_magnification_for_cd(*element) : request.magnification;
        return put(owner, std::move(*element), magnification, in_place);
    }
    if (const int text = bc_row(request.symbology).complaint)
        ui_error(owner, text);
    else
        MessageBeep(0);
    return false;
}
