#include "overlays/guide_marks.h"

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

#include "formats/product.h"
#include "geometry/orientation.h"
#include "overlays/sheet_rules.h"
#include "support/gdi.h"
#include "support/measure.h"

namespace {

constexpr COLORREF magenta = RGB(255, 0, 255);

// The work area on which marks are placed: its size, scale and the label's place on it.
struct GuideFrame {
    View view;
    double margin_x_mm = 0, margin_y_mm = 0;  // beside the label
    POINT origin = {0, 0};

    int length(double mm) const { return rounded(mm_to_units(mm) / view.zoom); }

    int place(const GuidePlace& place, int extent_px, double margin_mm) const
    {
        const int added = place.px + cut(place.units / view.zoom);
        const int margin = length(margin_mm), third = (extent_px - 2 * margin) / 3;
        switch (place.from) {
        case GuidePlace::near_side:
            return length(place.mm + margin_mm) + added;
        case GuidePlace::far_side:
            return extent_px - length(place.mm + margin_mm) + added;
        case GuidePlace::start:
            return 0;
        case GuidePlace::end:
            return extent_px;
        case GuidePlace::middle:
            return extent_px / 2 + added;
        case GuidePlace::third:
            return margin + third;
        case GuidePlace::two_thirds:
            return margin + 2 * third;
        }
        return 0;
    }
    POINT point(const GuidePoint& point) const
    {
        return {place(point.x, view.label_width_px, margin_x_mm), place(point.y, view.label_height_px, margin_y_mm)};
    }
    POINT shown(POINT label_px) const
    {
        const POINT turned = geo_orient_point(view, label_px);
        return {origin.x + turned.x, origin.y + turned.y};
    }
};

// Both corners of a mark on the unturned work area
RECT corners(const GuideFrame& frame, const GuideMark& mark)
{
    const int width = frame.length(mark.size.x), height = frame.length(mark.size.y);
    if (mark.shape == GuideMark::centred_ellipse) {
        const int left = (frame.view.label_width_px - width) / 2, top = (frame.view.label_height_px - height) / 2;
        return {left, top, left + width, top + height};
    }
    const POINT a = frame.point(mark.a);
    if (mark.size.x != 0 || mark.size.y != 0)
        return {a.x, a.y, a.x + width, a.y + height};
    const POINT b = frame.point(mark.b);
    return {a.x, a.y, b.x, b.y};
}

RECT shown_box(const GuideFrame& frame, const RECT& box)
{
    const POINT a = frame.shown({box.left, box.top}), b = frame.shown({box.right, box.bottom});
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

void draw_polyline(HDC dc, const GuideFrame& frame, const GuideMark& mark)
{
    const POINT start = frame.point(mark.a);
    std::vector<POINT> points;
    for (const PointMm& offset : mark.way)
        points.push_back(frame.shown({start.x + frame.length(offset.x), start.y + frame.length(offset.y)}));
    Polyline(dc, points.data(), static_cast<int>(points.size()));
}

void draw_mark(HDC dc, const GuideFrame& frame, const GuideMark& mark)
{
    static constexpr int styles[] = {PS_DASH, PS_SOLID, PS_DOT, PS_SOLID};
    const bool is_block = mark.shape == GuideMark::block;
    const COLORREF color = is_block ? mark.color : mark.pen == GuidePen::black ? 0 : magenta;
    const UniquePen pen(CreatePen(is_block ? PS_SOLID : styles[static_cast<int>(mark.pen)], 1, color));
    const UniqueBrush brush(is_block ? CreateSolidBrush(color) : nullptr);
    const Selected with_pen(dc, pen.get()), with_brush(dc, is_block ? brush.get() : GetStockObject(NULL_BRUSH));

    const RECT ends = corners(frame, mark), box = shown_box(frame, ends);
    switch (mark.shape) {
    case GuideMark::line: {
        const POINT from = frame.shown({ends.left, ends.top}), to = frame.shown({ends.right, ends.bottom});
        MoveToEx(dc, from.x, from.y, nullptr);
        LineTo(dc, to.x, to.y);
        return;
    }
    case GuideMark::polyline:
        return draw_polyline(dc, frame, mark);
    case GuideMark::half_ring: {  // the left half, counter-clockwise from top to bottom
        const LONG middle = (ends.left + ends.right) / 2;
        const POINT from = frame.shown({middle, ends.top}), to = frame.shown({middle, ends.bottom});
        Arc(dc, box.left, box.top, box.right, box.bottom, from.x, from.y, to.x, to.y);
        return;
    }
    case GuideMark::round_frame: {
        const int corner = frame.length(mark.corner_mm);
        RoundRect(dc, box.left, box.top, box.right, box.bottom, corner, corner);
        return;
    }
    case GuideMark::ellipse:
    case GuideMark::centred_ellipse:
        Ellipse(dc, box.left, box.top, box.right, box.bottom);
        return;
    case GuideMark::frame:
    case GuideMark::block:
        Rectangle(dc, box.left, box.top, std::max(box.right, box.left + 1), std::max(box.bottom, box.top + 1));
        return;
    }
}

enum class Layer { below_elements, above_elements, all };

void draw_marks(HDC dc, const GuideFrame& frame, std::span<const GuideMark> marks, Layer layer)
{
    const SavedDc saved(dc);
    SetBkMode(dc, TRANSPARENT);
    for (const GuideMark& mark : marks)
        if (const bool is_below = mark.color != 0; layer == Layer::all || is_below == (layer == Layer::below_elements))
            draw_mark(dc, frame, mark);
}

GuideFrame frame_of_label(const Scene& scene)
{
    const SheetFormat& format = scene.document.format;
    GuideFrame frame = {scene.view};
    if (scene.document.current_part < 0)  // parts are not enlarged
        frame.margin_x_mm = format.surface_margin_x / 2, frame.margin_y_mm = format.surface_margin_y / 2;
    return frame;
}

struct Stretch {
    LONG from = 0, to = 0;
    LONG length() const { return to - from; }
};

Stretch largest_panel(LONG extent, std::vector<Stretch> dividers)
{
    std::ranges::sort(dividers, {}, &Stretch::from);
    dividers.push_back({extent, extent});
    Stretch largest, panel;
    for (const Stretch& divider : dividers) {
        panel.to = divider.from;
        if (10 * panel.length() > 9 * largest.length())  // a fold lies nearly in the middle
            largest = panel;
        panel.from = std::max(panel.from, divider.to);
    }
    return largest;
}

}  // namespace

RECT ovl_get_front(const Scene& scene)
{
    const GuideFrame frame = frame_of_label(scene);
    const int width = scene.view.shown_width_px(), height = scene.view.shown_height_px(), beside = frame.length(2);
    std::vector<Stretch> columns, rows;
    for (const auto marks : {fmt_marks_of_shape(scene.view.shape_code), fmt_product(scene.document.format.code).marks})
        for (const GuideMark& mark : marks) {
            if (mark.shape != GuideMark::line && mark.shape != GuideMark::ellipse)
                continue;
            const RECT box = shown_box(frame, corners(frame, mark));
            const double part_of_width = 1.0 * width_of(box) / width, part_of_height = 1.0 * height_of(box) / height;
            if (part_of_width < 0.2 && part_of_height > 0.4)
                columns.push_back({box.left - beside, box.right + beside});
            if (part_of_height < 0.2 && part_of_width > 0.4)
                rows.push_back({box.top - beside, box.bottom + beside});
        }
    const Stretch column = largest_panel(width, std::move(columns)), row = largest_panel(height, std::move(rows));
    return {column.from, row.from, column.to, row.to};
}

void draw_guide_marks(HDC dc, const Scene& scene, bool below_elements)
{
    const SheetFormat& format = scene.document.format;
    const GuideFrame frame = frame_of_label(scene);
    const Layer layer = below_elements ? Layer::below_elements : Layer::above_elements;
    const std::span<const GuideMark> of_shape = fmt_marks_of_shape(scene.view.shape_code),
                                     of_sheet = fmt_product(format.code).marks;
    draw_marks(dc, frame, of_shape, layer);
    if (of_sheet.data() != of_shape.data())
        draw_marks(dc, frame, of_sheet, layer);
}

void draw_guide_marks_preview(HDC dc, const SheetFormat& format, const RECT& label)
{
    View view;
    view.label_width_px = width_of(label);
    view.label_height_px = height_of(label);
    if (view.label_width_px < 1)
        return;
    view.zoom = mm_to_units(format.label_width) / view.label_width_px;
    draw_marks(dc, {.view = view, .origin = {label.left, label.top}}, fmt_marks_of_shape(format.shape_code),
               Layer::all);
}
