#include "render/label_painter.h"

#include "doc/help_lines.h"
#include "overlays/format_overlays.h"
#include "render/element_drawer.h"
#include "render/label_surface.h"
#include "render/selection_marks.h"
#include "support/gdi.h"

static void draw_elements(HDC dc, const Scene& scene)
{
    const SavedDc saved(dc);
    clip_to_label(dc, scene);
    draw_format_overlays(dc, scene, OverlayLayer::below_elements);
    const Elements& elements = scene.document.elements();
    for (const ElementRecord& element : elements)
        draw_element(dc, scene, elements, element);
    draw_label_rings(dc, scene);
    draw_format_overlays(dc, scene, OverlayLayer::above_elements);
}

void draw_label(HDC dc, const Scene& scene, const LabelMarks& marks)
{
    draw_label_surface(dc, scene, marks.filling_in);
    draw_elements(dc, scene);
    if (marks.draw_aids)
        marks.draw_aids(dc, scene);
    view_draw_help_lines(dc, scene.document, scene.view, {0, 0});
    draw_selection_marks(dc, scene, marks.selection, marks.scale_tool);
}
