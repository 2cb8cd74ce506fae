#pragma once
#include <windows.h>

#include "doc/document.h"

// The command "Farbe ändern" for the selected elements of the open document, and for texts that are typed next or
// shapes that are drawn: of the same kind as these, or both if nothing is selected.
void color_change_selected();
bool color_can_be_changed(const ElementRecord& element);  // pictures and barcodes have their own
// The colour of texts, of lines and of what is filled, but for a frame that had another one `before` colours were
// tried; a text loses the colours of its single characters.
void color_apply_to_selection(COLORREF color, const Elements& before);
