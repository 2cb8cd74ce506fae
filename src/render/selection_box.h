#pragma once
#include <windows.h>

#include <vector>

#include "doc/document.h"
#include "doc/view.h"

// The box round the selected elements on the unturned label, in pixels. Partners of paired fields join the selection.
RECT geo_update_selection_box(const Scene& scene, std::vector<int>& selection);
bool geo_selection_lies_inside(const Scene& scene, std::vector<int> selection);  // of the label or its work area

// What has to be repainted when these elements change
RECT text_get_selection_box(const Scene& scene, std::vector<int> selection, int current_element);
RECT text_get_element_box(const Scene& scene, int element);

// For the open document. When the selection has left the label, the last change is taken back and the user told.
bool geo_check_selection_inside(bool silent);

// Whether a text of the open document ends on the label. `ask` offers to move and shrink it until it does.
enum class FitQuestion { none, move, adapt };
bool geo_fit_text_width(int element, bool silent, FitQuestion ask = FitQuestion::none);

// Edit boxes and their font
bool text_fits_edit_box(const Scene& scene, const ElementRecord& element);   // true for other kinds
bool text_fit_edit_box_to_font(const Scene& scene, ElementRecord& element);  // false when the label is too small
