#include "geometry/new_element_fit.h"

#include "doc/open_document.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "strings_main.h"
#include "support/message.h"

// At the start of its line, and in smaller letters when it takes them, but never unreadable ones
static bool fit_text(const Scene& scene, ElementRecord& text)
{
    constexpr int smallest_dots = 5, step_dots = 4;
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    geo_set_seen_place(scene, text,
                       {geo_get_room_for_new(scene.document, units).left, geo_get_seen_place(scene, text).y});
    for (; text.letter_height() < -smallest_dots; text.set_letter_height(text.letter_height() + step_dots))
        if (geo_bring_onto_label(scene, text))
            return true;
    return false;
}

std::string doc_no_room_for(const ElementRecord& element, int message)
{
    const std::string told = ui_string(message);
    if (!element.has_font())
        return told;
    const std::string name = trimmed(doc_summary(element));
    return fill_in(txt::kleinere_schrift_waehlen, {name.empty() ? told : told + "\n\n" + name});
}

std::string doc_no_room_for(const ElementRecord& element)
{
    return doc_no_room_for(element, txt::passt_nicht_komplett_auf_die_11500);
}

bool doc_fit_new_element(ElementRecord& element)
{
    const Scene scene = g_open.scene();
    if (geo_lies_on_label(scene, element))
        return true;
    ElementRecord fitted = element;
    if (geo_add_orientation(scene.view, element.angle) != 0 || !fit_text(scene, fitted)) {
        ui_message(GetFocus(), doc_no_room_for(element));
        return false;
    }
    if (ui_message(GetActiveWindow(), txt::passt_nicht_komplett_auf_die_11502, txt::hinweis,
                   MB_YESNO | MB_ICONQUESTION) != IDYES)
        return false;
    element = std::move(fitted);
    return true;
}
