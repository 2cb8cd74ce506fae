#pragma once
#include <windows.h>

#include "doc/view.h"

// What a sheet format shows besides its label: guide marks, spine guides, page lines of banners, frames of envelopes.
// Some marks lie below the elements.
enum class OverlayLayer { below_elements, above_elements };
void draw_format_overlays(HDC dc, const Scene& scene, OverlayLayer layer);
