#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"
#include "kits/imaging/dib_drawing.h"

// One drawer for each kind of element. They draw at the place that the geometry gives, on screen, preview and paper
// alike; the label's corner is the origin of the device context, which they leave as it was. No drawer changes an
// element.
void draw_text_element(HDC dc, const Scene& scene, const ElementRecord& element);
void draw_arc_text_element(HDC dc, const Scene& scene, const ElementRecord& element);
void draw_textbox_element(HDC dc, const Scene& scene, const ElementRecord& element);
void draw_editbox_element(HDC dc, const Scene& scene, const ElementRecord& element, const GroundOf& ground_of);
void draw_barcode_element(HDC dc, const Scene& scene, const ElementRecord& element);
void draw_picture_element(HDC dc, const Scene& scene, const ElementRecord& element, const GroundOf& ground_of);
void draw_clipped_picture_element(HDC dc, const Scene& scene, const ElementRecord& element, const GroundOf& ground_of);
void draw_shape_element(HDC dc, const Scene& scene, const ElementRecord& element);
void draw_polygon_element(HDC dc, const Scene& scene, const ElementRecord& element);
