#include "overlays/banner_lines.h"

#include "doc/banner.h"
#include "geometry/orientation.h"
#include "support/gdi.h"
#include "support/measure.h"

void fmt_draw_banner_page_lines(HDC dc, const Scene& scene)
{
    const Banner banner = fmt_banner_of(scene.document);
    const View& view = scene.view;
    const SheetFormat& format = scene.document.format;
    const bool is_across = banner.direction == BannerDirection::across;
    const double beside_mm = (is_across ? format.surface_margin_x : format.surface_margin_y) / 2;
    const UniquePen pen(CreatePen(PS_SOLID, 1, RGB(204, 204, 204)));
    const Selected selected(dc, pen.get());
    for (int page = 1; page < banner.pages; ++page) {
        const int place = cut(mm_to_units(beside_mm + page * fmt_banner_page_mm(scene.document)) / view.zoom);
        const POINT from = geo_orient_point(view, is_across ? POINT{place, 0} : POINT{0, place});
        const POINT to =
            geo_orient_point(view, is_across ? POINT{place, view.label_height_px} : POINT{view.label_width_px, place});
        MoveToEx(dc, from.x, from.y, nullptr);
        LineTo(dc, to.x, to.y);
    }
}
