#include "render/new_element_fit.h"

#include "doc/open_document.h"
#include "render/element_box.h"
#include "render/orientation.h"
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

bool doc_fit_new_element(ElementRecord& element, FitQuestion question)
{
    if (geo_add_orientation(g_open.view, element.angle) == 0)
        return geo_fit_text_width(element, false, question);
    if (element.has_state(state_may_leave_label) || lies_on_label(g_open.document, g_open.view, element))
        return true;
    ui_message(GetFocus(), txt::passt_nicht_komplett_auf_die_11500);
    return false;
}
