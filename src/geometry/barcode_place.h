#pragma once
#include "doc/document.h"
#include "doc/view.h"

// Where a barcode is drawn on the work area as it is turned. On paper all its modules are as many dots wide: the number
// that keeps its size best, as far as the label has room for it and the white beside it.
RECT geo_get_barcode_place(const Scene& scene, const ElementRecord& barcode);
// Where it must be black on white for readers: its bars, where all of them are, and the least white beside them. Empty
// for circular ones.
RECT geo_get_place_for_readers(const Scene& scene, const ElementRecord& barcode);
