#include "overlays/format_overlays.h"

#include "overlays/guide_marks.h"
#include "overlays/spine_guides.h"

void draw_format_overlays(HDC dc, const Scene& scene, OverlayLayer layer)
{
    if (scene.view.target != View::screen)
        return;
    draw_guide_marks(dc, scene, layer == OverlayLayer::below_elements);
    if (layer == OverlayLayer::above_elements && scene.document.format.category == category_binder)
        ovl_draw_spine_guides(dc, scene);
}
