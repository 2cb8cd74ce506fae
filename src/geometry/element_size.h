#pragma once
#include <windows.h>

#include "doc/document.h"
#include "doc/view.h"

// Sizes of elements, unturned, in pixels of the view.

SIZE geo_get_element_size(const Scene& scene, const ElementRecord& element);

int geo_measure_char_advances(const Scene& scene, const ElementRecord& element);         // width of the whole text
int geo_sum_char_advances(const Scene& scene, const ElementRecord& element, int count);  // of its first characters

// Height of the letters of an element, at least 1 px, as LOGFONT has it: negative
int geo_get_font_height(const View& view, const ElementRecord& element);

// Text and caption of an edit box in its font; an empty one counts as two letters, so that it has a height
SIZE text_measure_main_text(const Scene& scene, const ElementRecord& element);
SIZE text_measure_source_text(const Scene& scene, const ElementRecord& element);

// What an edit box with a caption has before its box: the width with the gap, and the height; else 0
SIZE geo_get_caption_size(const Scene& scene, const ElementRecord& element);

// A database edit box whose column names pictures; others are as high as their font.
bool geo_holds_record_picture(const ElementRecord& element);

// A database field that shows its values as pictures or barcodes
bool geo_is_special_field(const Document& document, const ElementRecord& element);

// Radius of the circle on which the letters of an arc text stand, and their height
struct ArcSize {
    int radius, height;
};
ArcSize geo_get_arc_size(const Scene& scene, const ElementRecord& element);

// Size of the box round pictures, barcodes, polygons and text shapes, turned by their own angle; label units
SIZE geo_get_label_size(const ElementRecord& element);

SIZE geo_get_unturned_picture_size(const ElementRecord& picture);  // dots
