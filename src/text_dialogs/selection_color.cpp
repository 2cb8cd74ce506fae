#include "text_dialogs/selection_color.h"

#include <algorithm>

#include "barcode/series.h"
#include "canvas/new_element.h"
#include "doc/live_change.h"
#include "picture/color_sheet.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/message.h"
#include "text/new_text.h"
#include "text_dialogs/text_changes.h"
#include "ui/main_window.h"

enum class ColorUse { none, text, outline };  // outline: lines, and what they surround

static ColorUse color_use(const ElementRecord& element)
{
    if (element.is_drawn() || element.kind == ElementKind::text_shape)
        return ColorUse::outline;
    return text_is_text_like(element) ? ColorUse::text : ColorUse::none;
}

static Selection meant_elements()
{
    const auto typed = canvas_typed_text();
    return g_open.selection.empty() && typed ? Selection{*typed} : g_open.selection;
}

void color_apply_to_selection(COLORREF color)
{
    for (int index : meant_elements()) {
        ElementRecord& element = g_open.document.elements()[index];
        const ColorUse use = color_use(element);
        if (use == ColorUse::none)
            continue;
        element.set_state(state_char_colors, false);
        element.char_colors.reset();
        element.color = color;
        if (use == ColorUse::outline)
            element.color2 = color;
        ser_change_copies(g_open.document, element);
    }
    g_document_events.repaint();
}

// Of the first element, else of what is typed next
static COLORREF present_color()
{
    const Selection elements = meant_elements();
    if (elements.empty())
        return g_text_color;
    const ElementRecord& first = g_open.document.elements()[elements[0]];
    return color_use(first) == ColorUse::outline ? first.color2 : first.color;
}

void color_change_selected()
{
    const Elements& elements = g_open.document.elements();
    const auto has_own_colors = [&](int index) { return elements[index].is_picture() || elements[index].is_barcode(); };
    if (std::ranges::any_of(g_open.selection, has_own_colors)) {
        MessageBeep(MB_ICONASTERISK);
        ui_message(g_hwnd_main, txt::diese_funktion_wird_fuer_dieses_32508, txt::bedienungsfehler);
        return;
    }
    LiveChange change;
    const auto color = color_show_color_sheet(g_hwnd_main, present_color(), color_apply_to_selection);
    if (!color)
        return;
    color_apply_to_selection(*color);
    change.keep();
    g_text_color = g_next_shape.color = g_next_shape.color2 = *color;
}
