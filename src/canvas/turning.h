#pragma once
#include "doc/document.h"
#include "doc/view.h"

// Turns an element to an angle as far as its kind can (others than texts and pictures by quarter turns). The corner at
// which it begins stays. False, and nothing has changed: it would not lie on the label any more.
bool geo_rotate_element_if_fits(Document& document, const View& view, int element, int angle);
