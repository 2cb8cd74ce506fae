#pragma once
#include "doc/element_record.h"

// How a text looks, one trait after another: each gives the text with that of the line.
using LookTrait = ElementRecord (*)(const ElementRecord& line, ElementRecord text);

ElementRecord text_in_color_of(const ElementRecord& line, ElementRecord text);   // or colours
ElementRecord text_on_ground_of(const ElementRecord& line, ElementRecord text);  // also of a box
ElementRecord text_as_large_as(const ElementRecord& line, ElementRecord text);
ElementRecord text_in_face_of(const ElementRecord& line, ElementRecord text);
ElementRecord text_as_bold_as(const ElementRecord& line, ElementRecord text);
ElementRecord text_in_style_of(const ElementRecord& line, ElementRecord text);  // italic, underlined, struck out ...
ElementRecord text_spaced_like(const ElementRecord& line, ElementRecord text);  // its letters, and the lines of a box

constexpr LookTrait text_look[] = {text_in_color_of, text_on_ground_of, text_in_face_of, text_as_bold_as,
                                   text_in_style_of, text_spaced_like,  text_as_large_as};
ElementRecord text_in_look_of(const ElementRecord& line, ElementRecord text);

// Its direction belongs to its place: who gives a text another one finds a new place for it. On a bow it is where the
// middle of the letters stands.
ElementRecord text_turned_as(const ElementRecord& line, ElementRecord text);
