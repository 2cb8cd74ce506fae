#include "render/sheet_contents.h"

#include <utility>

#include "geometry/orientation.h"
#include "render/element_drawer.h"
#include "render/sheet_picture.h"
#include "support/measure.h"

static void draw_contents(HDC dc, const Document& document, int part, const Elements& elements, POINT corner,
                          const SheetView& sheet, View::Target target, bool filled_in_only)
{
    View view;
    view.target = target;
    view.filled_in_only = filled_in_only;
    view.zoom = mm_to_units(1) / sheet.px_per_mm;
    view.orientation = sheet.orientation;
    geo_apply_label_size(document.format, part, view);
    draw_element_array(dc, {document, view}, elements, corner);
}

void draw_label_contents(HDC dc, const Document& document, int label, const SheetView& sheet, View::Target target,
                         bool filled_in_only)
{
    const SheetFormat& format = document.format;
    const RECT place = ovl_get_label_rect(sheet, format, label);
    double beyond_x = format.surface_margin_x / 2, beyond_y = format.surface_margin_y / 2;
    if (sheet.orientation == 90 || sheet.orientation == 270)
        std::swap(beyond_x, beyond_y);
    const POINT corner = {place.left - rounded(beyond_x * sheet.px_per_mm),
                          place.top - rounded(beyond_y * sheet.px_per_mm)};
    draw_contents(dc, document, -1, document.labels[label].elements, corner, sheet, target, filled_in_only);
}

void draw_part_contents(HDC dc, const Document& document, int part, const SheetView& sheet, View::Target target,
                        bool filled_in_only)
{
    const RECT place = ovl_get_part_rect(sheet, document.format, part);
    draw_contents(dc, document, part, document.parts[part], {place.left, place.top}, sheet, target, filled_in_only);
}
