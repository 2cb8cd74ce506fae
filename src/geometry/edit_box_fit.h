#pragma once
#include "doc/document.h"
#include "doc/view.h"

// Edit boxes and the size of their font. Elements of other kinds fit and stay as they are.
bool text_fits_edit_box(const Scene& scene, const ElementRecord& element);
bool text_fit_edit_box_to_font(const Scene& scene, ElementRecord& element);  // false: the label is too small for it
