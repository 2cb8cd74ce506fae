#include "overlays/cut_marks.h"

#include <algorithm>

#include "formats/label_places.h"
#include "support/gdi.h"
#include "support/line_width.h"
#include "support/measure.h"

constexpr double distance_mm = 5;

// Printers leave out some millimetres at the edge of the paper: where the margin is narrow, little else would be left.
static double distance_in(double margin_mm)
{
    constexpr double narrow_mm = 10, seen_mm = 8;
    return margin_mm < narrow_mm ? std::max(margin_mm - seen_mm, 0.0) : distance_mm;
}

std::vector<CutMark> cut_marks(const SheetFormat& format, const SheetView& sheet)
{
    std::vector<CutMark> marks;
    if (!ovl_lies_in_rows(format.code))
        return marks;

    std::vector<PartRect> parts;
    for (size_t part = 0; part < fmt_product(format.code).parts.size(); ++part)
        parts.push_back(ovl_get_part_place(sheet, format, static_cast<int>(part)));
    const auto px = [&](double mm) { return static_cast<int>(mm * sheet.px_per_mm); };
    const auto across_px = [&](double mm) { return px(sheet.back_side ? format.sheet_width - mm : mm); };
    enum Edge { near_edge, far_edge };
    const auto add = [&](bool is_upright, double at, Edge edge, double end) {
        for (const PartRect& part : parts) {
            const double side = is_upright ? part.x : part.y, breadth = is_upright ? part.width : part.height;
            const double begin = is_upright ? part.y : part.x, length = is_upright ? part.height : part.width;
            if (at > side && at < side + breadth)
                end = edge == near_edge ? std::min(end, begin - distance_mm)
                                        : std::max(end, begin + length + distance_mm);
        }
        const int first = edge == near_edge ? 0 : px(end), last = px(edge == near_edge ? end
                                                                     : is_upright      ? format.sheet_height
                                                                                       : format.sheet_width);
        if (first < last)
            marks.push_back(is_upright ? CutMark{across_px(at), first, across_px(at), last}
                                       : CutMark{first, px(at), last, px(at)});
    };

    const double above = format.top_offset - distance_in(format.top_offset);
    const double before = format.left_offset - distance_in(format.left_offset);
    double below = format.top_offset + (format.rows - 1) * format.pitch_y + format.label_height;
    double behind = format.left_offset + (format.columns - 1) * format.pitch_x + format.label_width;
    below += distance_in(format.sheet_height - below), behind += distance_in(format.sheet_width - behind);
    for (int column = 0; column < format.columns; ++column) {
        const double left = format.left_offset + column * format.pitch_x;
        for (const double x : {left, left + format.label_width})
            add(true, x, near_edge, above), add(true, x, far_edge, below);
    }
    for (int row = 0; row < format.rows && !sheet.back_side; ++row) {
        const double top = format.top_offset + row * format.pitch_y;
        for (const double y : {top, top + format.label_height})
            add(false, y, near_edge, before), add(false, y, far_edge, behind);
    }
    return marks;
}

void draw_cut_marks(HDC dc, const SheetFormat& format, const SheetView& sheet)
{
    const UniquePen pen(CreatePen(PS_SOLID, line_width_px(screen_line, units_per_mm / sheet.px_per_mm), 0));
    const Selected selected(dc, pen.get());
    SheetView front = sheet;  // the marks are already those of its side
    front.back_side = false;
    const auto mm = [&](double px) { return px / sheet.px_per_mm; };
    for (const auto& [x1, y1, x2, y2] : cut_marks(format, sheet)) {
        const RECT line = front.place(format, mm(x1 + 0.5), mm(y1 + 0.5), mm(x2 - x1), mm(y2 - y1));
        MoveToEx(dc, line.left, line.top, nullptr);
        LineTo(dc, line.right, line.bottom);
    }
}
