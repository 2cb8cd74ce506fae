#include "doc/help_lines.h"

#include "support/gdi.h"
#include "support/measure.h"

// Ends of lines are pixels, not edges between them: the last column of the label is its width less 1
static POINT seen(const View& view, POINT pixel)
{
    const int last_x = view.label_width_px - 1, last_y = view.label_height_px - 1;
    switch (view.orientation) {
    case 90:
        return {last_y - pixel.y, pixel.x};
    case 180:
        return {last_x - pixel.x, last_y - pixel.y};
    case 270:
        return {pixel.y, last_x - pixel.x};
    }
    return pixel;
}

HelpLineEnds help_line_ends(const HelpLine& line, const View& view, POINT origin)
{
    const auto shown = [&](double right_mm, double down_mm) {
        const POINT end =
            seen(view, {rounded(mm_to_units(right_mm) / view.zoom), rounded(mm_to_units(down_mm) / view.zoom)});
        return POINT{end.x + origin.x, end.y + origin.y};
    };
    return {shown(line.start, line.position),
            shown(line.start + (line.vertical ? 0 : line.length), line.position + (line.vertical ? line.length : 0))};
}

void view_draw_help_lines(HDC dc, const Document& document, const View& view, POINT origin)
{
    for (const HelpLine& line : document.help_lines) {
        if (view.target != View::screen && !line.printed)
            continue;
        const UniquePen pen(CreatePen(PS_SOLID, 1, line.color));
        const Selected selected(dc, pen.get());
        const HelpLineEnds ends = help_line_ends(line, view, origin);
        MoveToEx(dc, ends.first.x, ends.first.y, nullptr);
        LineTo(dc, ends.second.x, ends.second.y);
    }
}
