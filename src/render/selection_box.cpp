#include "render/selection_box.h"

#include <algorithm>

#include "doc/open_document.h"
#include "render/element_box.h"
#include "render/element_size.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"

static void add_partners(const Elements& elements, Selection& selection)
{
    for (size_t i = 0; i < selection.size(); ++i) {  // grows meanwhile
        const ElementRecord& element = elements[selection[i]];
        const bool is_paired = element.kind == ElementKind::db_field && element.pair_index != 0;
        if (is_paired && element.partner >= 0 && element.partner < static_cast<int>(elements.size()) &&
            std::ranges::find(selection, element.partner) == selection.end())
            selection.push_back(element.partner);
    }
}

RECT geo_update_selection_box(const Scene& scene, Selection& selection)
{
    const Elements& elements = scene.document.elements();
    add_partners(elements, selection);
    RECT united = {0, 0, 0, 0};
    for (const int index : selection) {
        const RECT box = geo_get_element_box(scene, elements[index]);
        const bool is_first = index == selection.front();
        if (is_first || box.left < united.left)
            united.left = box.left - 1;
        if (is_first || box.top < united.top)
            united.top = box.top - 1;
        if (is_first || box.right > united.right)
            united.right = box.right + 1;
        if (is_first || box.bottom > united.bottom)
            united.bottom = box.bottom + 1;
    }
    return united;
}

bool geo_selection_lies_inside(const Scene& scene, Selection selection)
{
    const View& view = scene.view;
    const WorkArea& area = scene.document.work_area();
    RECT limits = {-1, -1, view.label_width_px, view.label_height_px};
    if (area.defined)
        limits.right = cut((area.x + area.width) / view.zoom), limits.bottom = cut((area.y + area.height) / view.zoom);
    const RECT box = geo_update_selection_box(scene, selection);
    return PtInRect(&limits, {box.left, box.top}) && PtInRect(&limits, {box.right, box.bottom});
}

static void move_to_line_start(const View& view, ElementRecord& element)
{
    switch (view.orientation) {
    case 90:
        element.top = static_cast<int16_t>(view.label_height());
        break;
    case 180:
        element.left = static_cast<int16_t>(view.label_width());
        break;
    case 270:
        element.top = 0;
        break;
    default:
        element.left = 0;
    }
}

// Makes the letters smaller, but never unreadable, until the text ends before the limit.
static bool shrink_to_fit(const Scene& scene, ElementRecord& element, int limit)
{
    const int left = geo_get_element_screen_box(scene, element).left;
    for (; element.font_height < -5; element.font_height += 4)
        if (left + geo_measure_char_advances(scene, element) < limit)
            return true;
    return false;
}

bool geo_fit_text_width(ElementRecord& element, bool silent, FitQuestion question)
{
    const Scene scene = g_open.scene();
    const int limit = scene.view.shown_width_px() - 3;
    auto fits = [&] { return geo_get_element_screen_box(scene, element).right <= limit; };
    if (element.has_state(state_may_leave_label) || fits())
        return true;

    const HWND owner = GetActiveWindow();
    if (silent) {
        MessageBeep(0);
        return false;
    }
    if (question == FitQuestion::none) {
        ui_error(owner, txt::passt_nicht_komplett_auf_die_11500);
        return false;
    }
    const int text = question == FitQuestion::adapt ? txt::passt_nicht_komplett_auf_die_11502
                                                    : txt::passt_nicht_komplett_auf_die_11501;
    if (ui_message(owner, text, txt::hinweis, MB_YESNO | MB_ICONQUESTION) != IDYES)
        return false;

    const ElementRecord before = element;
    move_to_line_start(scene.view, element);
    if (fits() || shrink_to_fit(scene, element, limit))
        return true;
    element = before;
    return false;
}
