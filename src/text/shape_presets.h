#pragma once
#include "doc/element_record.h"

// The twelve forms in which a text can be bent: the sub-kind of its element.
constexpr int first_shape_preset = 300, last_shape_preset = 311;

inline bool text_has_shape_preset(const ElementRecord& element)
{
    return element.kind == ElementKind::text_shape && element.shape_preset() >= first_shape_preset &&
           element.shape_preset() <= last_shape_preset;
}

// The element as a text shape with that text and form; longer texts get longer shapes. One that has such a form already
// keeps its size.
ElementRecord text_give_shape(ElementRecord element, const std::string& text, int preset);
