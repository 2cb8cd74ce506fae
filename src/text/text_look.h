#pragma once
#include "doc/element_record.h"

// How a text looks, one trait after another: each gives the text with that of the line.
using LookTrait = ElementRecord (*)(const ElementRecord& line, ElementRecord text);

ElementRecord text_in_color_of(const ElementRecord& line, ElementRecord text);
ElementRecord text_as_large_as(const ElementRecord& line, ElementRecord text);
ElementRecord text_in_face_of(const ElementRecord& line, ElementRecord text);
ElementRecord text_as_bold_as(const ElementRecord& line, ElementRecord text);
ElementRecord text_in_style_of(const ElementRecord& line, ElementRecord text);  // italic, underlined, struck out

constexpr LookTrait text_look[] = {text_in_color_of, text_in_face_of, text_as_bold_as, text_in_style_of,
                                   text_as_large_as};
ElementRecord text_in_look_of(const ElementRecord& line, ElementRecord text);
