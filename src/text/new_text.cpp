#include "text/new_text.h"

#include "picture/shapes.h"
#include "text/text_metrics.h"

ElementRecord text_new_element(const std::string& text)
{
    ElementRecord element;
    element.kind = ElementKind::text;
    element.text = text;
    element.set_font(g_text_font);
    element.color = g_text_color;
    element.set_ground_color(g_text_back_color);
    element.set_state(state_opaque_text, g_text_has_background);
    if (g_text_gradient.on) {
        element.gradient_color = g_text_gradient.color;
        element.gradient_dir = g_text_gradient.direction;
        element.set_style(style_gradient, true);
        element.set_style(style_transparent, g_text_gradient.transparent);
    }
    return element;
}

void text_take_default_look(const std::string& format_code, double zoom)
{
    text_measure_default_font(format_code, zoom);
    g_text_color = RGB(0, 0, 0), g_text_back_color = RGB(255, 255, 255);
    g_text_has_background = false;
    g_text_gradient = {};
    g_next_shape = shape_default();
}

void text_take_font_of(const ElementRecord& text)
{
    if (text.face_name.empty())
        return;
    g_text_font = text_element_font(text, text.letter_height());
    g_text_font.lfUnderline = text.is_underlined();
    g_text_font.lfStrikeOut = text.is_struck_out();
}

void text_take_look_of(const ElementRecord& text)
{
    text_take_font_of(text);
    g_text_color = text.color;
    g_text_back_color = text.ground_color();
    g_text_has_background = text.has_state(state_opaque_text);
    g_text_gradient = {text.has_style(style_gradient), text.has_style(style_transparent), text.gradient_color,
                       text.gradient_dir};
}
