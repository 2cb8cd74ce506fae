#include "geometry/new_element_fit.h"

#include "doc/open_document.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "support/message.h"

static bool lies_on_label(const Document& document, View view, const ElementRecord& element)
{
    view.orientation = 0;
    const WorkArea& area = document.work_area();
    const RECT box = geo_get_element_box({document, view}, element);
    const int left = area.defined ? static_cast<int>(area.x / view.zoom) : 0;
    const int top = area.defined ? static_cast<int>(area.y / view.zoom) : 0;
    return box.left >= left && box.top >= top && box.right <= view.label_width_px && box.bottom <= view.label_height_px;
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

static bool fit_upright(const Scene& scene, ElementRecord& element)
{
    const int limit = scene.view.shown_width_px() - 3;
    const auto fits = [&] { return geo_get_element_screen_box(scene, element).right <= limit; };
    if (fits())
        return true;
    if (ui_message(GetActiveWindow(), txt::passt_nicht_komplett_auf_die_11502, txt::hinweis,
                   MB_YESNO | MB_ICONQUESTION) != IDYES)
        return false;
    const ElementRecord before = element;
    move_to_line_start(scene.view, element);
    if (fits() || shrink_to_fit(scene, element, limit))
        return true;
    element = before;
    return false;
}

bool doc_fit_new_element(ElementRecord& element)
{
    if (element.has_state(state_may_leave_label))
        return true;
    if (geo_add_orientation(g_open.view, element.angle) == 0)
        return fit_upright(g_open.scene(), element);
    if (lies_on_label(g_open.document, g_open.view, element))
        return true;
    ui_message(GetFocus(), txt::passt_nicht_komplett_auf_die_11500);
    return false;
}
