#include <algorithm>

#include "doc/linked_elements.h"
#include "doc/live_change.h"
#include "picture/color_sheet.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/main_window.h"

enum class ColorUse { none, text, outline };  // outline: lines, and what they surround

static ColorUse color_use(const ElementRecord& element)
{
    switch (element.kind) {
    case ElementKind::shape:
    case ElementKind::polygon:
    case ElementKind::text_shape:
        return ColorUse::outline;
    case ElementKind::text:
    case ElementKind::db_field:
    case ElementKind::edit_box:
    case ElementKind::db_edit_box:
    case ElementKind::running_number:
    case ElementKind::register_series:
    case ElementKind::year:
    case ElementKind::month_series:
    case ElementKind::text_box:
        return ColorUse::text;
    default:
        return ColorUse::none;
    }
}

void color_apply_to_selection(COLORREF color)
{
    for (int index : g_open.selection) {
        ElementRecord& element = g_open.document.elements()[index];
        const ColorUse use = color_use(element);
        if (use == ColorUse::none)
            continue;
        element.set_state(state_char_colors, false);
        element.char_colors.reset();
        element.color = color;
        if (use == ColorUse::outline)
            element.color2 = color;
        canvas_propagate_colors(g_open.document, element);
    }
    g_document_events.repaint();
}

void color_change_selected()
{
    const Elements& elements = g_open.document.elements();
    const auto has_own_colors = [&](int index) {
        return elements[index].is_picture() || elements[index].kind == ElementKind::barcode;
    };
    if (std::ranges::any_of(g_open.selection, has_own_colors)) {
        MessageBeep(MB_ICONASTERISK);
        ui_message(g_hwnd_main, txt::diese_funktion_wird_fuer_dieses_32508, txt::bedienungsfehler);
        return;
    }
    if (g_open.selection.empty())
        return;
    const ElementRecord& first = elements[g_open.selection[0]];
    LiveChange change;
    if (const auto color =
            color_show_color_sheet(g_hwnd_main, color_use(first) == ColorUse::outline ? first.color2 : first.color,
                                   color_apply_to_selection)) {
        color_apply_to_selection(*color);
        change.keep();
    }
}
