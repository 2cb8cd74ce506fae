#pragma once
#include <windows.h>

#include "doc/document.h"
#include "geometry/selection_box.h"

// Copies of elements, taken by the commands of the menu "Kopieren" and put down by the next click (see
// canvas_paste_at_point) or on other labels.
struct ElementClipboard {
    Elements elements;  // in drawing order
    RECT box = {};      // around them on the unturned label, label units
    SIZE label = {};    // from which they were carried to another format or document, label units; else 0
};
inline ElementClipboard g_element_clipboard;

void canvas_take_elements(const Document& document, Selection selection);  // of what is being edited there
