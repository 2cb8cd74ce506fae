#include "render/sheet_contents.h"

#include <utility>

#include "geometry/orientation.h"
#include "render/element_drawer.h"
#include "render/sheet_picture.h"
#include "support/gdi.h"
#include "support/measure.h"

// `area` is that of the label or part: measures in whole label units would leave white lines between coloured ones.
static PlacedContents place(const Document& document, int part, const RECT& area, const SheetView& sheet,
                            View::Target target)
{
    PlacedContents placed = {.corner = {area.left, area.top}};
    View& view = placed.view;
    view.target = target;
    view.zoom = mm_to_units(1) / sheet.px_per_mm;
    view.orientation = sheet.orientation;
    geo_apply_label_size(document.format, part, view);
    view.label_width_px = view.is_upright() ? width_of(area) : height_of(area);
    view.label_height_px = view.is_upright() ? height_of(area) : width_of(area);
    return placed;
}

PlacedContents place_label_contents(const Document& document, int label, const SheetView& sheet, View::Target target)
{
    const SheetFormat& format = document.format;
    RECT area = ovl_get_label_rect(sheet, format, label);
    double beyond_x = format.surface_margin_x / 2, beyond_y = format.surface_margin_y / 2;
    if (sheet.orientation == 90 || sheet.orientation == 270)
        std::swap(beyond_x, beyond_y);
    InflateRect(&area, rounded(beyond_x * sheet.px_per_mm), rounded(beyond_y * sheet.px_per_mm));
    return place(document, -1, area, sheet, target);
}

PlacedContents place_part_contents(const Document& document, int part, const SheetView& sheet, View::Target target)
{
    return place(document, part, ovl_get_part_rect(sheet, document.format, part), sheet, target);
}

static void draw_contents(HDC dc, const Document& document, const Elements& elements, PlacedContents placed,
                          bool filled_in_only)
{
    placed.view.filled_in_only = filled_in_only;
    draw_element_array(dc, {document, placed.view}, elements, placed.corner);
}

void draw_label_contents(HDC dc, const Document& document, int label, const SheetView& sheet, View::Target target,
                         bool filled_in_only)
{
    draw_contents(dc, document, document.labels[label].elements, place_label_contents(document, label, sheet, target),
                  filled_in_only);
}

void draw_part_contents(HDC dc, const Document& document, int part, const SheetView& sheet, View::Target target,
                        bool filled_in_only)
{
    draw_contents(dc, document, document.parts[part], place_part_contents(document, part, sheet, target),
                  filled_in_only);
}
