#include "render/text_line.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "picture/gradient.h"
#include "support/line_width.h"
#include "support/measure.h"
#include "text/char_color_presets.h"
#include "text/letters.h"
#include "text/text_metrics.h"

static UniqueFont create_font(const View& view, const ElementRecord& element)
{
    const int height = geo_get_font_height(view, element), angle = geo_add_orientation(view, element.angle);
    const LOGFONTA font = text_element_font(element, height, angle);
    return UniqueFont(CreateFontIndirectA(&font));
}

TextPen::TextPen(HDC dc, const View& view, const ElementRecord& element) : font_(create_font(view, element)), saved_(dc)
{
    SelectObject(dc, font_.get());
    SetTextColor(dc, element.color);
    SetBkMode(dc, TRANSPARENT);
}

static void make_path(HDC dc, const std::function<void()>& draw_letters)
{
    SetPolyFillMode(dc, WINDING);  // letters and the lines under and through them overlap
    BeginPath(dc);
    draw_letters();
    EndPath(dc);
}

// The selected font is one of the OpenType fonts that are not TrueType. Some printer drivers crash on their letters.
static bool has_postscript_letters(HDC dc)
{
    constexpr DWORD outlines = 'C' | 'F' << 8 | 'F' << 16 | ' ' << 24;
    return GetFontData(dc, outlines, 0, nullptr, 0) != GDI_ERROR;
}

// Printer drivers turn mirrored letters the wrong way, but not their outlines.
static bool is_printed_as_outlines(HDC dc, const View& view, const ElementRecord& element)
{
    return view.target == View::printer && !element.has_style(style_gradient | style_outline) &&
           (element.has_style(style_mirrored) || has_postscript_letters(dc));
}

static void fill_letters(HDC dc, COLORREF color, const std::function<void()>& draw_letters)
{
    const UniqueBrush brush(CreateSolidBrush(color));
    const Selected selected(dc, brush.get());
    make_path(dc, draw_letters);
    FillPath(dc);
}

void write_in_color(HDC dc, const View& view, const ElementRecord& element, COLORREF color,
                    const std::function<void()>& write)
{
    SetTextColor(dc, color);
    is_printed_as_outlines(dc, view, element) ? fill_letters(dc, color, write) : write();
}

void write_plain(HDC dc, const View& view, const ElementRecord& element, const std::function<void()>& write)
{
    text_has_char_colors(element) ? write() : write_in_color(dc, view, element, element.color, write);
}

static void draw_chars_in_colors(HDC dc, const View& view, const ElementRecord& element, POINT start,
                                 std::string_view text, const std::vector<INT>& steps)
{
    const int angle = geo_add_orientation(view, element.angle);
    const double turn = angle * std::numbers::pi / 180, cosine = std::cos(turn), sine = std::sin(turn);
    int along = 0;
    for (size_t i = 0; i < text.size(); along += steps[i++]) {
        const POINT place = {start.x + std::lround(along * cosine), start.y - std::lround(along * sine)};
        const COLORREF color = (*element.char_colors)[static_cast<unsigned char>(text[i])];
        write_in_color(dc, view, element, color,
                       [&] { text_write_letters(dc, element, place, angle, text.substr(i, 1), {steps[i]}); });
    }
}

// Of an upright text that is written in stripes the printer gets for each of them only the letters that reach into it.
static void leave_out_hidden(HDC dc, const ElementRecord& element, POINT& start, std::string& letters,
                             std::vector<INT>& steps)
{
    RECT clip;
    TEXTMETRICA font;
    if (GetClipBox(dc, &clip) != SIMPLEREGION || !GetTextMetricsA(dc, &font))
        return;
    const bool has_lines = element.is_underlined() || element.is_struck_out();
    const auto is_seen = [&](unsigned char letter, int left, int step) {
        constexpr int smooth_edge = 2;
        constexpr MAT2 unturned = {{0, 1}, {0, 0}, {0, 0}, {0, 1}};
        GLYPHMETRICS ink;
        if (GetGlyphOutlineA(dc, letter, GGO_METRICS, &ink, 0, nullptr, &unturned) == GDI_ERROR)
            return true;
        const int ink_left = left + ink.gmptGlyphOrigin.x, ink_top = start.y + font.tmAscent - ink.gmptGlyphOrigin.y;
        RECT box = {ink_left, ink_top, ink_left + static_cast<int>(ink.gmBlackBoxX),
                    ink_top + static_cast<int>(ink.gmBlackBoxY)};
        if (has_lines)
            box = {std::min<LONG>(box.left, left), clip.top, std::max<LONG>(box.right, left + step), clip.bottom};
        InflateRect(&box, smooth_edge, smooth_edge);
        return IntersectRect(&box, &box, &clip) != 0;
    };
    std::string seen;
    std::vector<INT> seen_steps;
    int left = start.x, first = left;
    for (size_t i = 0; i < letters.size(); left += steps[i++])
        if (is_seen(letters[i], left, steps[i])) {
            seen += letters[i];
            seen_steps.push_back(steps[i]);
        } else {
            (seen.empty() ? first : seen_steps.back()) += steps[i];
        }
    start.x = first;
    letters = seen;
    steps = seen_steps;
}

void draw_text_run(HDC dc, const View& view, const ElementRecord& element, POINT start, std::string_view text,
                   const std::vector<int>& advances)
{
    std::vector<INT> steps(text.size());
    double end = 0;
    int last = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        end += advances[i] / dots_per_unit / view.zoom;
        steps[i] = rounded(end) - last;
        last += steps[i];
    }
    std::string letters(text);
    std::ranges::replace(letters, '\t', ' ');  // which fonts show as an empty box
    if (text_has_char_colors(element))
        return draw_chars_in_colors(dc, view, element, start, letters, steps);
    const int angle = geo_add_orientation(view, element.angle);
    const bool is_in_stripes =
        view.target == View::printer && element.has_style(style_gradient) && !element.has_style(style_mirrored);
    if (is_in_stripes && angle == 0)
        leave_out_hidden(dc, element, start, letters, steps);
    text_write_letters(dc, element, start, angle, letters, steps);
}

void fill_corners(HDC dc, const std::array<POINT, 4>& corners, COLORREF color)
{
    const UniqueBrush brush(CreateSolidBrush(color));
    const Selected selected_brush(dc, brush.get()), no_pen(dc, GetStockObject(NULL_PEN));
    const POINT points[] = {corners[0], corners[1], corners[3], corners[2]};
    Polygon(dc, points, 4);
}

// Turns a text round along its own line, so that it keeps its place: start and end change sides.
static void mirror(HDC dc, const std::array<POINT, 4>& corners, int angle)
{
    const double turn = angle * std::numbers::pi / 180;
    const float x = std::cos(turn), y = -std::sin(turn);  // along the line
    const float middle = (corners[0].x + corners[3].x) / 2.0F * x + (corners[0].y + corners[3].y) / 2.0F * y;
    const XFORM mirrored = {1 - 2 * x * x, -2 * x * y, -2 * x * y, 1 - 2 * y * y, 2 * middle * x, 2 * middle * y};
    SetGraphicsMode(dc, GM_ADVANCED);
    SetWorldTransform(dc, &mirrored);
}

// Printer drivers write a clip region in the shape of letters as thousands of boxes. The letters take far less, even
// once for each stripe of their colours, where these are cut to nothing but a box themselves.
static bool can_be_written_in_stripes(HDC dc, const View& view, const ElementRecord& element, const Gradient& gradient)
{
    RECT clip;
    return view.target == View::printer && gradient.direction != Gradient::to_middle &&
           !element.has_style(style_mirrored) && !text_has_char_colors(element) && !has_postscript_letters(dc) &&
           GetClipBox(dc, &clip) == SIMPLEREGION;
}

static void write_in_stripes(HDC dc, const View& view, const RECT& box, const Gradient& gradient,
                             const std::function<void()>& draw_letters)
{
    constexpr int step = 9;               // between shades that are seen as one run of colours
    constexpr double narrowest_mm = 0.6;  // nobody sees finer shades in a letter
    const bool is_downward = gradient.direction == Gradient::downward;
    const int start = is_downward ? box.top : box.left, length = is_downward ? height_of(box) : width_of(box);
    int steps = 1;
    for (const int shift : {16, 8, 0})
        steps =
            std::max(steps, std::abs(int(gradient.first >> shift & 255) - int(gradient.second >> shift & 255)) / step);
    const int count = std::clamp(rounded(units_to_mm(length * view.zoom) / narrowest_mm), 1, steps + 1);
    RECT clip;  // letters that lean out of their box have the first or the last colour
    GetClipBox(dc, &clip);
    for (int i = 0; i < count; ++i) {
        const SavedDc saved(dc);
        RECT stripe = clip;
        if (i > 0)
            (is_downward ? stripe.top : stripe.left) = start + i * length / count;
        if (i + 1 < count)
            (is_downward ? stripe.bottom : stripe.right) = start + (i + 1) * length / count;
        if (IntersectClipRect(dc, stripe.left, stripe.top, stripe.right, stripe.bottom) == NULLREGION)
            continue;
        SetTextColor(dc, gradient.at(count > 1 ? i / (count - 1.0) : 0.5));
        draw_letters();
    }
}

static void fill_with_gradient(HDC dc, const View& view, const ElementRecord& element, int angle, RECT box,
                               const std::function<void()>& draw_letters)
{
    Gradient gradient = {element.color, element.gradient_color, element.gradient_dir};
    if (element.has_style(style_mirrored) && gradient.direction == Gradient::to_right)
        std::swap(gradient.first, gradient.second);
    gradient = gradient.turned((angle + 45) / 90 * 90 % 360);
    if (can_be_written_in_stripes(dc, view, element, gradient))
        return write_in_stripes(dc, view, box, gradient, draw_letters);

    make_path(dc, draw_letters);
    SelectClipPath(dc, RGN_AND);
    ModifyWorldTransform(dc, nullptr, MWT_IDENTITY);
    RECT letters;  // those of many fonts lean out of their box
    if (GetClipBox(dc, &letters) != ERROR)
        UnionRect(&box, &box, &letters);
    color_paint_gradient_box(dc, box, gradient);
}

void draw_in_style(HDC dc, const View& view, const ElementRecord& element, int angle,
                   const std::array<POINT, 4>& corners, const std::function<void()>& draw_letters)
{
    if (!element.has_style(style_mirrored | style_gradient | style_outline))
        return write_plain(dc, view, element, draw_letters);

    const UniquePen pen(CreatePen(PS_SOLID, line_width_px(thinnest_line, view.zoom), element.color));
    const UniqueBrush brush(CreateSolidBrush(element.color));
    const SavedDc saved(dc);
    SelectObject(dc, pen.get());
    SelectObject(dc, brush.get());
    if (element.has_style(style_mirrored))
        mirror(dc, corners, angle);

    if (element.has_style(style_gradient) && !element.has_style(style_transparent | style_outline))
        fill_corners(dc, corners, RGB(255, 255, 255));
    if (element.has_style(style_outline)) {
        make_path(dc, draw_letters);
        text_make_path(dc, text_take_outlines(dc));
        StrokePath(dc);
    } else if (element.has_style(style_gradient)) {
        fill_with_gradient(dc, view, element, angle, geo_get_bounds(corners), draw_letters);
    } else {
        write_plain(dc, view, element, draw_letters);
    }
}
