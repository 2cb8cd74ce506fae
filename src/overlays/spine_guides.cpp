#include "overlays/spine_guides.h"

#include "doc/help_lines.h"
#include "doc/spine_lines.h"
#include "geometry/orientation.h"
#include "support/gdi.h"
#include "support/measure.h"

void ovl_draw_spine_guides(HDC dc, const Scene& scene)
{
    const View& view = scene.view;
    const UniquePen pen(CreatePen(PS_SOLID, view_guide_px(view), 0));
    const Selected selected(dc, pen.get());
    auto shown = [&view](double x_mm, double y_mm) {
        return geo_orient_point(view, {cut(mm_to_units(x_mm) / view.zoom), cut(mm_to_units(y_mm) / view.zoom)});
    };
    for (const SpineLine& line : doc_spine_lines(scene.document)) {
        const POINT from = shown(line.x1, line.y1), to = shown(line.x2, line.y2);
        MoveToEx(dc, from.x, from.y, nullptr);
        LineTo(dc, to.x, to.y);
    }
}
