#pragma once
#include "doc/document.h"

// Tells the user when a change of the open label has made a picture as large as it can be, which may not fill a banner.
void canvas_tell_largest_pictures(const Document& before);
