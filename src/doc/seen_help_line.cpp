#include "doc/seen_help_line.h"

#include <algorithm>
#include <numeric>

#include "doc/turned_place.h"

static bool is_turned(int orientation) { return orientation == 90 || orientation == 270; }

static SurfaceSize turned(SurfaceSize size, int orientation)
{
    return is_turned(orientation) ? SurfaceSize{size.height, size.width} : size;
}

static SurfaceSize unturned_surface(const SheetFormat& format)
{
    return {format.label_width + format.surface_margin_x, format.label_height + format.surface_margin_y};
}

SurfaceSize help_line_surface(const SheetFormat& format, int orientation)
{
    return turned(unturned_surface(format), orientation);
}

SurfaceSize help_line_label(const SheetFormat& format, int orientation)
{
    return turned({format.label_width, format.label_height}, orientation);
}

struct Place {
    double x, y;
};

static Place turned(Place place, SurfaceSize surface, int angle)
{
    return turned_place(place, surface.width, surface.height, angle);
}

static Place far_end(Place first, bool vertical, double length)
{
    return {first.x + (vertical ? 0 : length), first.y + (vertical ? length : 0)};
}

SeenHelpLine help_line_as_seen(const HelpLine& line, const SheetFormat& format, int orientation)
{
    const SurfaceSize surface = unturned_surface(format);
    const Place first = {line.start, line.position};
    const Place a = turned(first, surface, orientation),
                b = turned(far_end(first, line.vertical, line.length), surface, orientation);
    return {line.vertical != is_turned(orientation), std::min(a.y, b.y), std::min(a.x, b.x), line.length};
}

void help_line_place(HelpLine& line, const SeenHelpLine& seen, const SheetFormat& format, int orientation)
{
    const SurfaceSize surface = help_line_surface(format, orientation);
    const Place first = {seen.from_left, seen.from_top};
    const Place a = turned(first, surface, 360 - orientation),
                b = turned(far_end(first, seen.vertical, seen.length), surface, 360 - orientation);
    line.vertical = seen.vertical != is_turned(orientation);
    line.start = static_cast<float>(std::min(a.x, b.x));
    line.position = static_cast<float>(std::min(a.y, b.y));
    line.length = static_cast<float>(seen.length);
}

HelpLineFault help_line_fault(const SeenHelpLine& seen, const SheetFormat& format, int orientation)
{
    constexpr double tolerance = 0.5, shortest = 1;
    const SurfaceSize surface = help_line_surface(format, orientation);
    const Place end = far_end({seen.from_left, seen.from_top}, seen.vertical, seen.length);
    if (seen.from_top < 0 || seen.from_top > surface.height + tolerance)
        return HelpLineFault::from_top;
    if (seen.from_left < 0 || seen.from_left > surface.width + tolerance)
        return HelpLineFault::from_left;
    const bool fits = end.x <= surface.width + tolerance && end.y <= surface.height + tolerance;
    return fits && seen.length >= shortest ? HelpLineFault::none : HelpLineFault::length;
}

void doc_remove_help_lines(Document& document, const std::vector<int>& lines)
{
    const int count_before = static_cast<int>(document.help_lines.size());
    const auto renumber = [&](Elements& elements) {
        for (ElementRecord& element : elements) {
            if (!element.help_line_align || element.help_line >= count_before)  // that is one between strips of a spine
                continue;
            const auto next = std::ranges::lower_bound(lines, element.help_line);
            if (next != lines.end() && *next == element.help_line)
                element.help_line = element.help_line_align = 0;
            else
                element.help_line -= next - lines.begin();
        }
    };
    for (LabelPosition& label : document.labels)
        renumber(label.elements);
    std::ranges::for_each(document.parts, renumber);
    for (auto line = lines.rbegin(); line != lines.rend(); ++line)
        document.help_lines.erase(document.help_lines.begin() + *line);
}

void doc_replace_help_lines(Document& document, std::vector<HelpLine> lines)
{
    std::vector<int> all(document.help_lines.size());
    std::iota(all.begin(), all.end(), 0);
    doc_remove_help_lines(document, all);
    document.help_lines = std::move(lines);
}
