#pragma once
#include <windows.h>

#include <vector>

#include "doc/document.h"
#include "doc/view.h"

using Selection = std::vector<int>;  // indices into the elements being edited

// The box round the selected elements on the unturned label, in pixels. Partners of paired fields join the selection.
RECT geo_update_selection_box(const Scene& scene, Selection& selection);
