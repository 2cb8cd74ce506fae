#include "doc/help_lines.h"

#include "support/gdi.h"

HelpLineEnds help_line_ends(const HelpLine& line, const SheetFormat& format, const View& view, POINT origin)
{
    const auto px = [&](double mm) { return rounded(mm * units_per_mm / view.zoom); };
    const double right = line.start + (line.vertical ? 0 : line.length);
    const double low = line.position + (line.vertical ? line.length : 0);

    // On a turned work area the distance from the top becomes one from the side.
    const double height = format.surface_margin_y + format.label_height - 0.5;
    const int w = view.label_width_px, h = view.label_height_px;
    HelpLineEnds ends = {};
    switch (view.orientation) {
    case 0:
        ends = {{px(line.start), px(line.position)}, {px(right), px(low)}};
        break;
    case 90:
        ends = {{px(height - low), px(line.start)}, {px(height - line.position), px(right)}};
        break;
    case 180:
        ends = {{w - px(line.start), h - px(line.position)}, {w - px(right), h - px(low)}};
        break;
    case 270:
        ends = {{h - px(height - low), w - px(line.start)}, {h - px(height - line.position), w - px(right)}};
        break;
    }
    for (POINT* end : {&ends.first, &ends.second})
        end->x += origin.x, end->y += origin.y;
    return ends;
}

void view_draw_help_lines(HDC dc, const Document& document, const View& view, POINT origin)
{
    for (const HelpLine& line : document.help_lines) {
        if (view.target != View::screen && !line.printed)
            continue;
        const UniquePen pen(CreatePen(PS_SOLID, 1, line.color));
        const Selected selected(dc, pen.get());
        const HelpLineEnds ends = help_line_ends(line, document.format, view, origin);
        MoveToEx(dc, ends.first.x, ends.first.y, nullptr);
        LineTo(dc, ends.second.x, ends.second.y);
    }
}
