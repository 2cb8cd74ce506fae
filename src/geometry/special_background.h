#pragma once
#include "doc/document.h"

// Two products come with a picture that lies below their label on the work area. Nothing for other sheets, and where
// the picture is not installed.
void ovl_load_special_background(Document& document);

// A label that was turned by a quarter shows the other one of the two pictures of its sheet: ".h..." lies, ".v..."
// stands. Without another one the picture stays.
void ovl_turn_sheet_picture(WorkAreaPicture& picture);
