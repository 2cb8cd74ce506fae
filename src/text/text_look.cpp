#include "text/text_look.h"

ElementRecord text_in_color_of(const ElementRecord& line, ElementRecord text)
{
    text.color = line.color;
    return text;
}

ElementRecord text_as_large_as(const ElementRecord& line, ElementRecord text)
{
    text.set_letter_height(line.letter_height());
    return text;
}

ElementRecord text_in_face_of(const ElementRecord& line, ElementRecord text)
{
    text.set_face(line.face_name, line.font().lfCharSet);
    return text;
}

ElementRecord text_as_bold_as(const ElementRecord& line, ElementRecord text)
{
    text.set_font_weight(line.font_weight());
    return text;
}

ElementRecord text_in_style_of(const ElementRecord& line, ElementRecord text)
{
    text.set_italic(line.is_italic());
    text.set_underlined(line.is_underlined());
    text.set_struck_out(line.is_struck_out());
    return text;
}

ElementRecord text_in_look_of(const ElementRecord& line, ElementRecord text)
{
    for (const LookTrait trait : text_look)
        text = trait(line, text);
    return text;
}
