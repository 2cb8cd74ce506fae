#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

bool is_left_out(const View& view, const ElementRecord& element);  // on previews and paper what is not printed

// Draws one of a label's elements, unless the view leaves it out. The label's corner is the origin of the device
// context.
void draw_element(HDC dc, const Scene& scene, const Elements& elements, const ElementRecord& element);

// A label as it is printed: background, help lines and elements, cut to its shape, with its corner at that place. Sheet
// previews and the printer use it alike.
void draw_element_array(HDC dc, const Scene& scene, const Elements& elements, POINT corner);
