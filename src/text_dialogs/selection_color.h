#pragma once
#include <windows.h>

#include "doc/element_record.h"

// The command "Farbe ändern" for the selected elements of the open document, and for what is typed or drawn next.
void color_change_selected();
bool color_can_be_changed(const ElementRecord& element);  // pictures and barcodes have their own
// The colour of texts, of lines and of what is filled; a text loses the colours of its single characters.
void color_apply_to_selection(COLORREF color);
