#pragma once
#include <windows.h>

#include <array>

#include "doc/document.h"
#include "doc/view.h"

// Sizes and places of elements in pixels of the view. Nothing here changes an element.

int geo_get_element_width(const Scene& scene, const ElementRecord& element);
int geo_get_element_height(const Scene& scene, const ElementRecord& element);

int geo_measure_char_advances(const Scene& scene, const ElementRecord& element);         // width of the whole text
int geo_sum_char_advances(const Scene& scene, const ElementRecord& element, int count);  // of its first characters

// The element's place on the unturned label, its own angle included
RECT geo_get_element_box(const Scene& scene, const ElementRecord& element);
// Its place on the work area as it is turned; the screen box is never empty, so that it can be hit
RECT geo_get_element_view_box(const Scene& scene, const ElementRecord& element);
RECT geo_get_element_screen_box(const Scene& scene, const ElementRecord& element);

// The corners of a text or edit box as it lies on the turned work area: start, end of the line, and those below them
std::array<POINT, 4> geo_get_text_outline(const Scene& scene, const ElementRecord& element);

// From the place of a turned text, edit box or turned picture to the corner of its box, label units
POINT geo_get_turned_box_offset(const Scene& scene, const ElementRecord& element);

// Drawn size of a picture (dots) or barcode (label units) with its own angle
SIZE geo_get_drawn_size(const ElementRecord& element);

// The circle of an arc text, or the half of it that carries the text
RECT text_get_arc_box(const Scene& scene, const ElementRecord& element);

// Room that the caption takes before an edit box, with the gap; height of the caption. Both 0 without caption
SIZE geo_get_caption_size(const Scene& scene, const ElementRecord& element);

// From the corner about which an element turns to the one opposite, at that angle
SIZE geo_get_rotated_extent(const Scene& scene, const ElementRecord& element, int angle, int divisor = 1);

// Where the text under edit begins, and its caret, along the writing direction on the work area
int geo_get_text_start_screen_pos(const Scene& scene, const ElementRecord& element);
int geo_get_caret_screen_pos(const Scene& scene, const ElementRecord& element, int caret_index);
