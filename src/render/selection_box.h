#pragma once
#include <windows.h>

#include <vector>

#include "doc/document.h"
#include "doc/view.h"

using Selection = std::vector<int>;  // indices into the elements being edited

// The box round the selected elements on the unturned label, in pixels. Partners of paired fields join the selection.
RECT geo_update_selection_box(const Scene& scene, Selection& selection);
bool geo_selection_lies_inside(const Scene& scene, Selection selection);  // the label or its work area

// What has to be repainted when these elements change; the current element when none is selected
RECT text_get_selection_box(const Scene& scene, Selection selection, int current_element);
RECT text_get_element_box(const Scene& scene, int element);

// For the open document: when its selection has left the label, the last change is taken back and the user told.
bool geo_check_selection_inside(bool silent);

// Whether a text of the open document ends on the label. It can offer to move the text, or to adapt it as well, and
// does so when the user agrees.
enum class FitQuestion { none, move, adapt };
bool geo_fit_text_width(ElementRecord& element, bool silent, FitQuestion question = FitQuestion::none);
