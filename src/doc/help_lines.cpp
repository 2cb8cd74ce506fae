#include "doc/help_lines.h"

#include <algorithm>
#include <optional>

#include "doc/spine_lines.h"
#include "doc/turned_place.h"
#include "support/gdi.h"
#include "support/line_width.h"
#include "support/measure.h"

// Ends of lines are pixels, not edges between them: the last column of the label is its width less 1
static POINT seen(const View& view, POINT pixel)
{
    return turned_place(pixel, view.label_width_px - 1, view.label_height_px - 1, view.orientation);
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

namespace {
struct HoldingLine {
    bool upright;        // on the unturned label
    bool only_if_level;  // as it is seen; else it holds nothing for the time being
};
}  // namespace

static std::optional<HoldingLine> line_of(const Document& document, const ElementRecord& element)
{
    if (!(element.help_line_align & on_help_line) || element.help_line < 0)
        return std::nullopt;
    const size_t line = element.help_line;
    if (line < document.help_lines.size())
        return HoldingLine{document.help_lines[line].vertical, true};
    const std::vector<SpineLine> between_strips = doc_spine_lines(document);
    if (line < between_strips.size())
        return HoldingLine{between_strips[line].x1 == between_strips[line].x2, false};
    return HoldingLine{element.runs_upright(), true};
}

// `help_line_align` tells places as they are seen, or in the element's own direction while its line holds nothing.
// Gives whether start and end, above and below have changed places there against the unturned label.
static bool is_told_reversed(const HoldingLine& line, const ElementRecord& element, int orientation)
{
    const bool holds = !line.only_if_level || line.upright == (orientation % 180 != 0);
    const int told_at = holds ? orientation : element.angle;
    return told_at == 180 || told_at == (line.upright ? 90 : 270);
}

double help_line_growth_before(const Document& document, const ElementRecord& text)
{
    const auto line = line_of(document, text);
    if (text.has_state(state_centred) || !line || line->upright != text.runs_upright())
        return 0;
    if (text.help_line_align & at_line_middle)
        return 0.5;
    const bool reads_to_start =
        is_told_reversed(*line, text, document.orientation) != is_told_reversed(*line, text, text.angle);
    return text.help_line_align & (reads_to_start ? at_line_start : at_line_end) ? 1 : 0;
}

void doc_turn_work_surface(Document& document, int orientation)
{
    const auto tell_anew = [&](Elements& elements) {
        for (ElementRecord& element : elements) {
            const auto line = line_of(document, element);
            if (!line ||
                is_told_reversed(*line, element, document.orientation) == is_told_reversed(*line, element, orientation))
                continue;
            element.help_line_align ^= below_help_line;
            if (element.help_line_align & (at_line_start | at_line_end))
                element.help_line_align ^= at_line_start | at_line_end;
        }
    };
    for (LabelPosition& label : document.labels)
        tell_anew(label.elements);
    std::ranges::for_each(document.parts, tell_anew);
    document.orientation = orientation;
}

int view_guide_px(const View& view) { return view.target == View::screen ? 1 : line_width_px(screen_line, view.zoom); }

void view_draw_help_lines(HDC dc, const Document& document, const View& view, POINT origin)
{
    for (const HelpLine& line : document.help_lines) {
        if (view.target != View::screen && !line.printed)
            continue;
        const UniquePen pen(CreatePen(PS_SOLID, view_guide_px(view), line.color));
        const Selected selected(dc, pen.get());
        const HelpLineEnds ends = help_line_ends(line, view, origin);
        MoveToEx(dc, ends.first.x, ends.first.y, nullptr);
        LineTo(dc, ends.second.x, ends.second.y);
    }
}
