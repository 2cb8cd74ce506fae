#include "text/letters.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "support/gdi.h"

// Under a mirroring transform the font would tell other heights.
class Unmirrored {
public:
    explicit Unmirrored(HDC dc) : dc_(dc)
    {
        GetWorldTransform(dc, &mirrored_);
        ModifyWorldTransform(dc, nullptr, MWT_IDENTITY);
    }
    ~Unmirrored() { SetWorldTransform(dc_, &mirrored_); }
    Unmirrored(const Unmirrored&) = delete;
    Unmirrored& operator=(const Unmirrored&) = delete;

private:
    HDC dc_;
    XFORM mirrored_;
};

static TEXTMETRICA measure_font(HDC dc)
{
    const Unmirrored usual(dc);
    TEXTMETRICA font = {};
    GetTextMetricsA(dc, &font);
    return font;
}

std::vector<WritingLine> text_writing_lines(HDC dc, const ElementRecord& element)
{
    if (!element.is_underlined() && !element.is_struck_out())
        return {};
    const TEXTMETRICA font = measure_font(dc);
    const Unmirrored usual(dc);
    int below = -font.tmDescent / 2, through = font.tmAscent / 3, below_size = 1, through_size = 1;
    OUTLINETEXTMETRICA outline = {};
    if (GetOutlineTextMetricsA(dc, sizeof outline, &outline)) {
        below = outline.otmsUnderscorePosition, below_size = static_cast<int>(outline.otmsUnderscoreSize);
        through = outline.otmsStrikeoutPosition, through_size = static_cast<int>(outline.otmsStrikeoutSize);
    }
    const auto line = [&](int above_baseline, int size) {
        const int thickness = std::max(size, 1), top = font.tmAscent - above_baseline - thickness / 2;
        return WritingLine{top, top + thickness};
    };
    std::vector<WritingLine> lines;
    if (element.is_underlined())
        lines.push_back(line(below, below_size));
    if (element.is_struck_out())
        lines.push_back(line(through, through_size));
    return lines;
}

void text_write_letters(HDC dc, const ElementRecord& element, POINT corner, double degrees, std::string_view letters,
                        const std::vector<INT>& steps)
{
    const double turn = degrees * std::numbers::pi / 180, cosine = std::cos(turn), sine = std::sin(turn);
    const auto place = [&](int along, int down) {
        return POINT{corner.x + std::lround(along * cosine + down * sine),
                     corner.y + std::lround(down * cosine - along * sine)};
    };
    const POINT start = place(0, measure_font(dc).tmAscent);
    const int count = static_cast<int>(letters.size());
    SetTextAlign(dc, TA_BASELINE);  // mirrored letters lie right only so
    ExtTextOutA(dc, start.x, start.y, 0, nullptr, letters.data(), count, steps.empty() ? nullptr : steps.data());
    const std::vector<WritingLine> lines = text_writing_lines(dc, element);
    if (lines.empty())
        return;

    SIZE extent = {std::accumulate(steps.begin(), steps.end(), 0), 0};
    if (steps.empty())
        GetTextExtentPoint32A(dc, letters.data(), count, &extent);
    const UniqueBrush brush(CreateSolidBrush(GetTextColor(dc)));
    const Selected selected(dc, brush.get()), no_pen(dc, GetStockObject(NULL_PEN));
    for (const auto& [top, bottom] : lines) {
        // Clockwise like the outlines of letters, or a path of both would have holes where they meet
        const POINT corners[] = {place(0, top), place(extent.cx, top), place(extent.cx, bottom), place(0, bottom)};
        Polygon(dc, corners, 4);
    }
}

LetterOutlines text_take_outlines(HDC dc)
{
    const int count = std::max(GetPath(dc, nullptr, nullptr, 0), 0);
    std::vector<POINT> points(count);
    std::vector<BYTE> types(count);
    GetPath(dc, points.data(), types.data(), count);
    LetterOutlines outlines;
    POINT start = {};
    for (int i = 0; i < count; ++i) {
        const BYTE type = types[i] & ~PT_CLOSEFIGURE;
        if (type == PT_MOVETO)
            start = points[i];
        outlines.points.push_back(points[i]);
        outlines.types.push_back(type);
        if (i + 1 == count || types[i + 1] == PT_MOVETO) {
            outlines.points.push_back(start);
            outlines.types.push_back(PT_LINETO | PT_CLOSEFIGURE);
        }
    }
    return outlines;
}

void text_make_path(HDC dc, const LetterOutlines& outlines)
{
    const auto& [points, types] = outlines;
    BeginPath(dc);
    for (size_t i = 0; i < points.size(); ++i) {
        if (types[i] == PT_MOVETO)
            MoveToEx(dc, points[i].x, points[i].y, nullptr);
        else if (types[i] == PT_BEZIERTO)
            PolyBezierTo(dc, &points[i], 3), i += 2;
        else
            LineTo(dc, points[i].x, points[i].y);
        if (types[i] & PT_CLOSEFIGURE)
            CloseFigure(dc);
    }
    EndPath(dc);
}
