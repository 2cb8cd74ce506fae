#include "overlays/sheet_rules.h"

#include <algorithm>
#include <cmath>

#include "support/gdi.h"
#include "support/measure.h"

RECT SheetView::place(const SheetFormat& format, double x, double y, double width, double height) const
{
    if (back_side)
        x = format.sheet_width - x - width;
    double left = x, top = y;
    if (orientation == 90)
        left = format.sheet_height - y - height, top = x;
    else if (orientation == 180)
        left = format.sheet_width - x - width, top = format.sheet_height - y - height;
    else if (orientation == 270)
        left = y, top = format.sheet_width - x - width;
    if (orientation == 90 || orientation == 270)
        std::swap(width, height);
    return {origin.x + cut(left * px_per_mm), origin.y + cut(top * px_per_mm),
            origin.x + cut((left + width) * px_per_mm), origin.y + cut((top + height) * px_per_mm)};
}

SheetView ovl_fit_sheet(const SheetFormat& format, const RECT& area, int orientation)
{
    SIZE sheet = {static_cast<int>(format.sheet_width), static_cast<int>(format.sheet_height)};
    if (orientation == 90 || orientation == 270)
        std::swap(sheet.cx, sheet.cy);
    const double scale = std::min(width_of(area) / std::max(1.0, static_cast<double>(sheet.cx)),
                                  height_of(area) / std::max(1.0, static_cast<double>(sheet.cy)));
    const POINT corner = {area.left + (width_of(area) - cut(sheet.cx * scale)) / 2,
                          area.top + (height_of(area) - cut(sheet.cy * scale)) / 2};
    return {corner, scale, orientation};
}

RECT ovl_get_label_rect(const SheetView& view, const SheetFormat& format, int label)
{
    const PointMm corner = ovl_get_label_position(format, label);
    return view.place(format, corner.x, corner.y, format.label_width, format.label_height);
}

// The boxes of discs overlap where the discs do not: there the nearer one is meant.
int ovl_label_at(const SheetView& view, const SheetFormat& format, POINT point)
{
    int found = -1;
    double least = 0;
    for (int label = 0; label < format.label_count(); ++label) {
        const RECT box = ovl_get_label_rect(view, format, label);
        if (!PtInRect(&box, point))
            continue;
        const double distance =
            std::hypot((box.left + box.right) / 2.0 - point.x, (box.top + box.bottom) / 2.0 - point.y);
        if (found < 0 || distance < least)
            found = label, least = distance;
    }
    return found;
}

PartRect ovl_get_part_place(const SheetView& view, const SheetFormat& format, int part)
{
    PartRect place = fmt_product(format.code).parts[part];
    if (part < static_cast<int>(view.part_shifts.size()))
        place.x += view.part_shifts[part].x, place.y += view.part_shifts[part].y;
    return place;
}

RECT ovl_get_part_rect(const SheetView& view, const SheetFormat& format, int part)
{
    const PartRect place = ovl_get_part_place(view, format, part);
    return view.place(format, place.x, place.y, place.width, place.height);
}

int ovl_part_at(const SheetView& view, const SheetFormat& format, POINT point)
{
    const int parts = static_cast<int>(fmt_product(format.code).parts.size());
    for (int part = 0; part < parts; ++part) {
        const RECT box = ovl_get_part_rect(view, format, part);
        if (point.x > box.left && point.x < box.right && point.y > box.top && point.y < box.bottom)
            return part;
    }
    return -1;
}
