#include "text_dialogs/selection_color.h"

#include <algorithm>
#include <functional>

#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "picture/color_sheet.h"
#include "picture/shapes.h"
#include "text/new_text.h"
#include "ui/common_value.h"
#include "ui/main_window.h"

enum class ColorUse { none, text, outline };  // outline: lines, and what they surround

static ColorUse color_use(const ElementRecord& element)
{
    if (element.is_drawn() || element.kind == ElementKind::text_shape)
        return ColorUse::outline;
    return element.has_font() ? ColorUse::text : ColorUse::none;
}

// Who has chosen frame and content apart means the content.
static bool has_own_frame(const ElementRecord& element)
{
    return element.is_drawn() && ShapeCode::of(element).fill == fill_color && element.pen_color() != element.color;
}

static Selection meant_elements()
{
    const auto typed = canvas_typed_text();
    return g_open.selection.empty() && typed ? Selection{*typed} : g_open.selection;
}

void color_apply_to_selection(COLORREF color, const Elements& before)
{
    LabelChange change;
    for (int index : meant_elements()) {
        ElementRecord& element = g_open.document.elements()[index];
        const ColorUse use = color_use(element);
        if (use == ColorUse::none)
            continue;
        element.set_state(state_char_colors, false);
        element.char_colors.reset();
        element.color = color;
        if (use == ColorUse::outline && !has_own_frame(before[index]))
            element.set_pen_color(color);
    }
    change.keep();
}

// What all that will be changed shows now; else that of what is typed next
static std::optional<COLORREF> present_color()
{
    std::vector<COLORREF> colors;
    for (const int index : meant_elements()) {
        const ElementRecord& element = g_open.document.elements()[index];
        const ColorUse use = color_use(element);
        if (use == ColorUse::outline && !has_own_frame(element))
            colors.push_back(element.pen_color());
        if (use == ColorUse::text || ShapeCode::of(element).fill != fill_none)
            colors.push_back(element.color);
        if (element.has_state(state_char_colors))
            return std::nullopt;
    }
    return colors.empty() ? g_text_color : common_value(colors, std::identity());
}

bool color_can_be_changed(const ElementRecord& element) { return !element.has_picture() && !element.is_barcode(); }

void color_change_selected()
{
    LabelChange change;
    const auto before = present_color();
    const Elements as_chosen = g_open.document.elements();  // while colours are tried
    const auto apply = [&](COLORREF tried) { color_apply_to_selection(tried, as_chosen); };
    const auto color = color_show_color_sheet(g_hwnd_main, before, apply);
    if (!color)
        return;
    if (color != before)
        apply(*color);
    change.keep();

    const Selection meant = meant_elements();
    const auto is_for = [&](ColorUse use) {
        const auto has_use = [use](int index) { return color_use(g_open.document.elements()[index]) == use; };
        return meant.empty() || std::ranges::any_of(meant, has_use);
    };
    if (is_for(ColorUse::text))
        g_text_color = *color;
    if (is_for(ColorUse::outline)) {
        g_next_shape.color = *color;
        if (std::ranges::none_of(meant, [&](int index) { return has_own_frame(as_chosen[index]); }))
            g_next_shape.set_pen_color(*color);
    }
}
