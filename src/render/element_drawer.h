#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// Draws one of a label's elements. The label's corner is the origin of the device context. What the view leaves out
// (on previews and paper the elements that are not printed) is not drawn.
void draw_element(HDC dc, const Scene& scene, const Elements& elements, const ElementRecord& element);

// A label as it is printed: background, help lines and elements, cut to its shape, with its corner at that place. Sheet
// previews and the printer use it alike.
void draw_element_array(HDC dc, const Scene& scene, const Elements& elements, POINT corner);
