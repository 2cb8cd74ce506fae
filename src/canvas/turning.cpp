#include "canvas/turning.h"

#include <algorithm>
#include <optional>

#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/turning.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/angle_picker.h"

// Turned and moved as little as it takes to lie on the label. None: it has no room there at that angle.
static std::optional<ElementRecord> turned_onto_label(const Document& document, const ElementRecord& element, int angle)
{
    const View units = geo_unit_view(document, document.orientation);
    const Scene scene = {document, units};
    ElementRecord turned = element;
    turned.set_state(state_may_leave_label, true);
    if (!geo_turn_element(scene, turned, angle, Pivot::middle))
        return std::nullopt;
    turned.set_state(state_may_leave_label, false);
    return geo_bring_onto_label(scene, turned) ? std::optional(turned) : std::nullopt;
}

static bool turn_with_help(HWND owner, const Document& document, ElementRecord& element, int angle)
{
    std::optional<ElementRecord> turned;
    for (int more = 0; more < 360 && !turned; ++more)  // the next angle at which it has room
        turned = turned_onto_label(document, element, (angle + more) % 360);
    if (!turned) {
        ui_message(owner, doc_no_room_for(element));
        return false;
    }
    if (ui_message(owner, txt::passt_nicht_komplett_auf_die_11502, txt::hinweis, MB_YESNO | MB_ICONQUESTION) != IDYES)
        return false;
    element = std::move(*turned);
    return true;
}

static bool turn_selection(HWND owner, int angle)
{
    Document turned = g_open.document;
    for (const int index : g_open.selection) {
        ElementRecord& element = turned.elements()[index];
        if (element.kind == ElementKind::shape)
            continue;  // lines and shapes do not turn
        if (!geo_turn_element({turned, g_open.view}, element, angle, Pivot::middle) &&
            !turn_with_help(owner, turned, element, angle))
            return false;
    }
    change_label([&](Document& document) { document = std::move(turned); });
    return true;
}

void canvas_rotate_selection_by_angle(HWND owner)
{
    if (g_open.selection.empty())
        return;
    constexpr int askew = 45;
    const Document& document = g_open.document;
    const Elements& elements = document.elements();
    const bool quarter_turns = std::ranges::any_of(
        g_open.selection, [&](int index) { return geo_possible_angle(document, elements[index], askew) != askew; });
    std::optional<int> angle =
        (geo_add_orientation(g_open.view, elements[g_open.selection.front()].angle) % 360 + 360) % 360;
    do {
        angle = PavrikBrowseDialog(owner, *angle, quarter_turns);
    } while (angle && !turn_selection(owner, *angle));
}
