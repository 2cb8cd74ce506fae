#include "doc/help_lines.h"

#include "doc/spine_lines.h"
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

static bool runs_along_help_line(const Document& document, const ElementRecord& text)
{
    if (!(text.help_line_align & on_help_line) || text.help_line < 0)
        return false;
    const size_t line = text.help_line;
    if (line < document.help_lines.size())
        return document.help_lines[line].vertical == text.runs_upright();
    const std::vector<SpineLine> between_strips = doc_spine_lines(document);
    return line >= between_strips.size() || (between_strips[line].x1 == between_strips[line].x2) == text.runs_upright();
}

double help_line_growth_before(const Document& document, const ElementRecord& text)
{
    if (text.has_state(state_centred) || !runs_along_help_line(document, text))
        return 0;
    return text.help_line_align & at_line_end ? 1 : text.help_line_align & at_line_middle ? 0.5 : 0;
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
