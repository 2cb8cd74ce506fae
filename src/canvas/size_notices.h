#pragma once
#include "doc/document.h"

// Tells the user when a change of the open label has made a barcode too narrow for readers, or a picture as large as it
// can be, which may not fill a banner.
void canvas_tell_odd_sizes(const Document& before);
