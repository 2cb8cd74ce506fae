#pragma once
#include "doc/document.h"
#include "doc/view.h"

// Place and size of an element as the user reads and types them: as it is seen on the work area, in label units.

enum class Measured {
    none,
    length,  // texts, edit boxes and lines
    width,   // circles and squares
    width_and_height
};
Measured geo_what_is_measured(const ElementRecord& element);

struct SeenSize {
    double width = 0, height = 0;  // the height only of what has both
};
SeenSize geo_get_seen_size(const Scene& scene, const ElementRecord& element);
void geo_set_seen_size(const Scene& scene, ElementRecord& element, SeenSize size);  // its left top corner stays

RECT geo_get_seen_box(const Scene& scene, const ElementRecord& element);  // without the room beyond letters
LabelPoint geo_get_seen_place(const Scene& scene, const ElementRecord& element);
void geo_set_seen_place(const Scene& scene, ElementRecord& element, LabelPoint place);
