#include "canvas/work_areas.h"

#include <algorithm>

#include "canvas/view_aids.h"
#include "doc/open_document.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "support/measure.h"

constexpr int16_t enlarged_surface = 2;  // `extra` of the work area that is the label itself

bool canvas_point_in_work_area(POINT point)
{
    if (!g_open.document.work_area())
        return true;
    const RECT shown = geo_get_room(g_open.document, geo_unit_view(g_open.document, g_open.view.orientation));
    const double zoom = g_open.view.zoom;
    return PtInRect(&shown, {cut(point.x * zoom), cut(point.y * zoom)});
}

static void move_everything(Document& document, int right, int down)
{
    for (LabelPosition& label : document.labels)
        for (ElementRecord& element : label.elements)
            geo_move_element(element, right, down);
    for (HelpLine& line : document.help_lines) {
        line.start += static_cast<float>(units_to_mm(right));
        line.position += static_cast<float>(units_to_mm(down));
    }
    for (int i = 0; i < document.work_area_count; ++i) {
        document.work_areas[i].x = static_cast<int16_t>(document.work_areas[i].x + right);
        document.work_areas[i].y = static_cast<int16_t>(document.work_areas[i].y + down);
    }
}

// The row of the label itself. A new one takes a free row, and the one in use only when there is none.
static int enlargement_row(Document& document)
{
    const auto first = document.work_areas.begin(), end = first + document.work_area_count;
    const auto known = std::find_if(first, end, [](const WorkArea& area) { return area.extra == enlarged_surface; });
    if (known != end)
        return static_cast<int>(known - first);
    return document.work_area_count < max_work_areas ? document.work_area_count++
                                                     : document.labels[document.current_label].work_area_kind;
}

void canvas_set_work_surface_margins(Document& document, double x, double y, bool in_force)
{
    SheetFormat& format = document.format;
    const int old_left = cut(mm_to_units(format.surface_margin_x) / 2 + 0.01),
              old_top = cut(mm_to_units(format.surface_margin_y) / 2 + 0.01);
    const int left = cut(x / 2), top = cut(y / 2);
    format.surface_margin_x = units_to_mm(x), format.surface_margin_y = units_to_mm(y);
    move_everything(document, left - old_left, top - old_top);

    const int row = enlargement_row(document);
    document.work_areas[row] = {enlarged_surface, static_cast<int16_t>(left), static_cast<int16_t>(top),
                                static_cast<int16_t>(cut(mm_to_units(format.label_width))),
                                static_cast<int16_t>(cut(mm_to_units(format.label_height)))};
    for (LabelPosition& label : document.labels) {
        label.work_area_kind = static_cast<int16_t>(row);
        label.work_area_in_force = in_force;
        for (ElementRecord& element : label.elements)
            view_align_element_to_help_line(document, element);
    }
}
