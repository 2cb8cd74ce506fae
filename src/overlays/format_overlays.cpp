#include "overlays/format_overlays.h"

void draw_format_overlays(HDC, const Scene&, OverlayLayer) {}
