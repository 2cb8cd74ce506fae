#include "canvas/largest_pictures.h"

#include <algorithm>

#include "canvas/canvas_state.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "support/message.h"

static bool is_largest(const ElementRecord& element)
{
    return element.is_picture() && std::max(element.box_width, element.box_height) >= INT16_MAX;  // as files hold it
}

void canvas_tell_largest_pictures(const Document& before)
{
    if (std::ranges::count_if(g_open.document.elements(), is_largest) >
        std::ranges::count_if(before.elements(), is_largest))
        ui_message(g_canvas.canvas, txt::bilder_hoechstens_277_cm);
}
