#pragma once
#include "doc/document.h"
#include "doc/view.h"

// Keep-centred elements follow their text and the label; paired database fields follow each other. Call it before the
// open document is painted, and for a label whose texts have been filled in.
void geo_settle_elements(const Scene& scene, Elements& elements);

void geo_recentre_element(const Scene& scene, ElementRecord& element);  // one of them, of any kind

// Moves an element to the middle of the label or of its work area, with its group and its copies on the other labels.
// False when the element may not move alone.
bool geo_centre_horizontally(Document& document, const View& view, int element);
bool geo_centre_vertically(Document& document, const View& view, int element);

int geo_centred_text_start(const Scene& scene, const ElementRecord& edit_box);  // x of its text, pixels
