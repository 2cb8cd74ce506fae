#include "doc/linked_elements.h"

bool ser_is_spread(const ElementRecord& element) { return element.is_series() && element.kind != ElementKind::year; }

static bool is_copy(const ElementRecord& element, const ElementRecord& of)
{
    return ser_is_spread(of) && element.kind == of.kind && element.link_number == of.link_number;
}

template <class Action>
static void for_each_other_label(Document& document, Action action)
{
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
        if (label != document.current_label)
            action(document.labels[label].elements);
}

template <class Change>
static void change_copies(Document& document, const ElementRecord& element, Change change)
{
    for_each_other_label(document, [&](Elements& elements) {
        for (ElementRecord& copy : elements)
            if (is_copy(copy, element))
                change(copy);
    });
}

void canvas_propagate_font(Document& document, const ElementRecord& element)
{
    change_copies(document, element, [&](ElementRecord& copy) {
        copy.face_name = element.face_name;
        copy.charset = element.charset, copy.weight = element.weight;
        copy.font_width = element.font_width, copy.font_height = element.font_height;
        copy.italic = element.italic, copy.underline = element.underline, copy.strike_out = element.strike_out;
        copy.letter_spacing = element.letter_spacing, copy.first_char_offset = element.first_char_offset;
        copy.color = element.color, copy.color2 = element.color2;
        copy.gradient_color = element.gradient_color, copy.gradient_dir = element.gradient_dir;
        copy.style_flags = element.style_flags;
        copy.set_state(state_opaque_text, element.has_state(state_opaque_text));
        if (element.sub_kind == sub_kind_number_as_text)
            return;
        copy.size_kept = element.size_kept;
        copy.box_width = element.box_width, copy.box_height = element.box_height;
    });
    canvas_propagate_position(document, element);
}

void canvas_propagate_flags(Document& document, const ElementRecord& element)
{
    change_copies(document, element, [&](ElementRecord& copy) {
        const bool is_grouped = copy.has_state(state_grouped);
        copy.state_flags = element.state_flags;
        copy.set_state(state_grouped, is_grouped);
    });
}

void canvas_propagate_colors(Document& document, const ElementRecord& element)
{
    change_copies(document, element, [&](ElementRecord& copy) {
        copy.color = element.color, copy.color2 = element.color2, copy.gradient_color = element.gradient_color;
    });
}

void canvas_propagate_position(Document& document, const ElementRecord& element)
{
    change_copies(document, element, [&](ElementRecord& copy) {
        copy.left = element.left, copy.top = element.top;
        copy.right = element.right, copy.bottom = element.bottom;
        copy.help_line = element.help_line, copy.help_line_align = element.help_line_align;
    });
}

void canvas_propagate_rotation(Document& document, const ElementRecord& element)
{
    change_copies(document, element, [&](ElementRecord& copy) {
        copy.angle = element.angle;
        copy.set_style(style_mirrored, element.has_style(style_mirrored));
    });
    canvas_propagate_position(document, element);
}

void canvas_delete_copies_on_labels(Document& document, const ElementRecord& element)
{
    for_each_other_label(document, [&](Elements& elements) {
        for (int i = static_cast<int>(elements.size()) - 1; i >= 0; --i)
            if (is_copy(elements[i], element))
                doc_remove_element(elements, i);
    });
}

void doc_remove_element(Elements& elements, int index)
{
    elements.erase(elements.begin() + index);
    for (ElementRecord& element : elements) {
        if (element.pair_index == 0)
            continue;
        if (element.partner == index)
            element.pair_index = element.partner = 0;
        else if (element.partner > index)
            --element.partner;
    }
}
