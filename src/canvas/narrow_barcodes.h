#pragma once
#include "doc/document.h"

// Tells the user when a change of the open label has made a barcode too narrow for readers.
void canvas_tell_narrow_barcodes(const Document& before);
