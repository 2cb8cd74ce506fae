#include "canvas/work_areas.h"

#include "doc/open_document.h"
#include "render/orientation.h"
#include "support/measure.h"

bool canvas_point_in_work_area(POINT point)
{
    const WorkArea& area = g_open.document.work_area();
    if (!area.defined)
        return true;
    const double zoom = g_open.view.zoom;
    const RECT box = {cut(area.x / zoom), cut(area.y / zoom), cut((area.x + area.width) / zoom),
                      cut((area.y + area.height) / zoom)};
    const RECT shown = geo_orient_rect(g_open.view, box);
    return PtInRect(&shown, point);
}
