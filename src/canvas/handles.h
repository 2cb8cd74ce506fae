#pragma once
#include <windows.h>

#include <optional>
#include <span>

#include "render/selection_marks.h"

// The handle that a press at a point of the work area takes. Pictures and edit boxes have their whole edges for that.
std::optional<Handle> canvas_find_handle(const Scene& scene, std::span<const int> selection, bool scale_tool,
                                         POINT point);

// For canvas_cursor. The element may be gone since the pointer came to its handle.
const char* canvas_handle_cursor(const Handle& handle);
