#include "doc/element_record.h"

#include <algorithm>

LOGFONTA ElementRecord::font() const
{
    LOGFONTA font = {};
    font.lfHeight = font_height, font.lfWidth = font_width;
    font.lfWeight = weight;
    font.lfItalic = italic, font.lfUnderline = underline, font.lfStrikeOut = strike_out;
    font.lfCharSet = charset;
    lstrcpynA(font.lfFaceName, face_name.c_str(), LF_FACESIZE);
    return font;
}

void ElementRecord::set_font(const LOGFONTA& font)
{
    font_height = font.lfHeight, font_width = font.lfWidth;
    weight = font.lfWeight;
    italic = font.lfItalic, underline = font.lfUnderline, strike_out = font.lfStrikeOut;
    set_face(font.lfFaceName, font.lfCharSet);
}

std::string ElementRecord::whole_text() const
{
    const std::string letters = typed.starts_with(text + '\0') ? typed.c_str() + text.size() + 1 : "";
    return letters.size() > text.size() ? letters : text;
}

std::string ElementRecord::lines_without_room() const
{
    const std::string whole = whole_text();
    return whole.substr(std::min(whole.find('\n'), whole.size()));
}

void ElementRecord::become_text()
{
    kind = ElementKind::text;
    prefix.clear();
    sub_kind = ref_a = ref_b = series_count = link_number = 0;
}

void ElementRecord::set_picture(Dib picture)
{
    ref_a = picture.width(), ref_b = picture.height();
    color = picture.bits_per_pixel();
    bitmap = std::move(picture);
}
