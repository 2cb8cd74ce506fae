#include "text/text_look.h"

#include <cmath>

#include "text/arc_text.h"

ElementRecord text_in_color_of(const ElementRecord& line, ElementRecord text)
{
    text.color = line.color;
    text.set_style(style_gradient, line.has_style(style_gradient));
    if (line.has_style(style_gradient)) {
        text.set_style(style_transparent, line.has_style(style_transparent));
        text.gradient_color = line.gradient_color, text.gradient_dir = line.gradient_dir;
    }
    if (text.has_trait(trait_char_colors)) {
        text.set_state(state_char_colors, line.has_state(state_char_colors));
        text.char_colors = line.char_colors;
    }
    return text;
}

ElementRecord text_on_ground_of(const ElementRecord& line, ElementRecord text)
{
    text.set_state(state_opaque_text, line.has_state(state_opaque_text));
    if (line.has_state(state_opaque_text))
        text.set_ground_color(line.ground_color());
    if (line.kind != ElementKind::text_box || text.kind != ElementKind::text_box)
        return text;
    text.set_state(state_box_background, line.has_state(state_box_background));
    if (line.has_state(state_box_background))
        text.box_color = line.box_color;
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
    text.set_style(style_outline, line.has_style(style_outline));
    return text;
}

ElementRecord text_spaced_like(const ElementRecord& line, ElementRecord text)
{
    text.set_spacing(line.spacing());
    text.set_first_spacing(line.first_spacing());
    if (line.kind == ElementKind::text_box && text.kind == ElementKind::text_box)
        text.set_box_layout(line.box_layout());
    return text;
}

ElementRecord text_in_look_of(const ElementRecord& line, ElementRecord text)
{
    for (const LookTrait trait : text_look)
        text = trait(line, text);
    return text;
}

ElementRecord text_turned_as(const ElementRecord& line, ElementRecord text)
{
    if (line.is_arc_text() != text.is_arc_text())
        return text;
    if (!line.is_arc_text())
        text.angle = line.angle, text.set_style(style_mirrored, line.has_style(style_mirrored));
    else if (line.has_style(style_arc_other_side) == text.has_style(style_arc_other_side) &&
             std::abs(std::remainder(text_arc_middle(line) - text_arc_middle(text), 360)) > 1)  // angles are rounded
        text_set_arc_middle(text, text_arc_middle(line));
    return text;
}
