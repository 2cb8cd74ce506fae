#pragma once
#include "doc/document.h"

// Two products come with a picture that lies below their label on the work area. Nothing for other sheets, and where
// the picture is not installed.
void ovl_load_special_background(Document& document);
