#include "canvas/size_notices.h"

#include <algorithm>

#include "barcode/barcode_element.h"
#include "barcode/barcode_size.h"
#include "canvas/canvas_state.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/message.h"

static bool is_largest(const ElementRecord& element)
{
    return element.is_picture() && std::max(element.box_width, element.box_height) >= INT16_MAX;  // as files hold it
}

void canvas_tell_odd_sizes(const Document& before)
{
    const Elements &old = before.elements(), &elements = g_open.document.elements();
    const auto was_told = [&](const ElementRecord& barcode) {
        return std::ranges::any_of(old, [&](const ElementRecord& other) {
            return doc_summary(other) == doc_summary(barcode) && other.box_width <= barcode.box_width &&
                   bc_has_narrow_bars(other);
        });
    };
    const auto narrow = std::ranges::find_if(
        elements, [&](const ElementRecord& element) { return bc_has_narrow_bars(element) && !was_told(element); });
    const bool has_largest = std::ranges::count_if(elements, is_largest) > std::ranges::count_if(old, is_largest);
    if (narrow != elements.end())
        ui_message(g_canvas.canvas, fill_in(txt::barcode_ist_zu_schmal, {bc_readable_text(*narrow)}));
    if (has_largest)
        ui_message(g_canvas.canvas, txt::bilder_hoechstens_277_cm);
}
