#include "overlays/format_overlays.h"

#include "overlays/banner_lines.h"
#include "overlays/envelope_aids.h"
#include "overlays/guide_marks.h"
#include "overlays/register_division.h"
#include "overlays/spine_guides.h"

void draw_format_overlays(HDC dc, const Scene& scene, OverlayLayer layer)
{
    const Document& document = scene.document;
    const bool on_screen = scene.view.target == View::screen;
    if (layer == OverlayLayer::below_elements)
        return ovl_draw_register_division(dc, scene);
    if (on_screen)
        draw_guide_marks(dc, scene, false);
    const SheetFormat& format = document.format;
    if (format.category == category_binder && (on_screen || document.guide_option))
        ovl_draw_spine_guides(dc, scene);
    if (on_screen && format.is_banner())
        fmt_draw_banner_page_lines(dc, scene);
    if (on_screen && fmt_standard_frame(format.code))
        fmt_draw_envelope_overlay(dc, scene);
}
