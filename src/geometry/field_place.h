#pragma once
#include "doc/document.h"

// Where a database field stands on the unturned label, in label units. A right-aligned field keeps its right end while
// records of different length fill it; of two paired fields the second follows the first, and both are aligned as one.
LabelPoint geo_get_field_place(const Document& document, const Elements& elements, const ElementRecord& field);

// The same for the text that a month or register series shows on one label, in place of that of its design.
LabelPoint geo_get_series_place(const Document& document, const ElementRecord& design, const ElementRecord& shown);
