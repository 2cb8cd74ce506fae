#include "text/new_text.h"

#include "text/text_metrics.h"

ElementRecord text_new_element(const std::string& text)
{
    ElementRecord element;
    element.kind = ElementKind::text;
    element.text = text;
    element.charset = g_text_font.lfCharSet;
    element.weight = static_cast<int16_t>(g_text_font.lfWeight);
    element.font_width = static_cast<int16_t>(g_text_font.lfWidth);
    element.font_height = static_cast<int16_t>(g_text_font.lfHeight);
    element.italic = g_text_font.lfItalic;
    element.underline = g_text_font.lfUnderline;
    element.strike_out = g_text_font.lfStrikeOut;
    element.face_name = g_text_font.lfFaceName;
    element.color = g_text_color;
    element.color2 = g_text_back_color;
    return element;
}
