#include "render/text_line.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "picture/gradient.h"
#include "render/element_size.h"
#include "render/orientation.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/text_metrics.h"

TextPen::TextPen(HDC dc, const View& view, const ElementRecord& element) : dc_(dc), state_(SaveDC(dc))
{
    const int height = geo_get_font_height(view, element), angle = geo_add_orientation(view, element.angle);
    const LOGFONTA font = text_element_font(element, height, angle);
    font_ = CreateFontIndirectA(&font);
    SelectObject(dc, font_);
    SetTextColor(dc, element.color);
    SetBkColor(dc, element.color2);
    SetBkMode(dc, element.has_state(state_opaque_text) ? OPAQUE : TRANSPARENT);
}

TextPen::~TextPen()
{
    RestoreDC(dc_, state_);
    DeleteObject(font_);
}

static void draw_chars_in_colours(HDC dc, const ElementRecord& element, POINT start, int angle, std::string_view text,
                                  const std::vector<INT>& steps)
{
    const double turn = angle * std::numbers::pi / 180, cosine = std::cos(turn), sine = std::sin(turn);
    int along = 0;
    for (size_t i = 0; i < text.size(); along += steps[i++]) {
        SetTextColor(dc, (*element.char_colors)[static_cast<unsigned char>(text[i])]);
        const LONG x = start.x + std::lround(along * cosine), y = start.y - std::lround(along * sine);
        TextOutA(dc, x, y, &text[i], 1);
    }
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
    if (element.has_state(state_char_colors) && element.char_colors)
        draw_chars_in_colours(dc, element, start, geo_add_orientation(view, element.angle), text, steps);
    else
        ExtTextOutA(dc, start.x, start.y, 0, nullptr, text.data(), static_cast<UINT>(text.size()), steps.data());
}

void fill_corners(HDC dc, const std::array<POINT, 4>& corners, COLORREF color)
{
    const UniqueBrush brush(CreateSolidBrush(color));
    const Selected selected_brush(dc, brush.get()), no_pen(dc, GetStockObject(NULL_PEN));
    const POINT points[] = {corners[0], corners[1], corners[3], corners[2]};
    Polygon(dc, points, 4);
}

static RECT bounds(const std::array<POINT, 4>& corners)
{
    const auto [left, right] = std::ranges::minmax(corners, {}, &POINT::x);
    const auto [top, bottom] = std::ranges::minmax(corners, {}, &POINT::y);
    return {left.x, top.y, right.x, bottom.y};
}

// Texts are mirrored left to right on the work area in which they were made. Paper shows them as it does.
static void mirror(HDC dc, const Scene& scene, const RECT& box)
{
    const bool is_turned_away = (scene.document.orientation - scene.view.orientation) % 180 != 0;
    const XFORM left_to_right = {-1, 0, 0, 1, static_cast<FLOAT>(box.left + box.right), 0};
    const XFORM top_to_bottom = {1, 0, 0, -1, 0, static_cast<FLOAT>(box.top + box.bottom)};
    SetGraphicsMode(dc, GM_ADVANCED);
    SetWorldTransform(dc, is_turned_away ? &top_to_bottom : &left_to_right);
}

static void make_path(HDC dc, const std::function<void()>& draw_letters)
{
    SetBkMode(dc, TRANSPARENT);
    BeginPath(dc);
    draw_letters();
    EndPath(dc);
}

static void fill_with_gradient(HDC dc, const View& view, const ElementRecord& element, RECT box,
                               const std::function<void()>& draw_letters)
{
    if (element.italic)
        InflateRect(&box, rounded(14 / view.zoom), 0);  // the last letter leans out of its box
    make_path(dc, draw_letters);
    SelectClipPath(dc, RGN_AND);
    const int quarter = (geo_add_orientation(view, element.angle) + 45) / 90 * 90 % 360;
    const Gradient gradient = {element.color, element.gradient_color, element.gradient_dir};
    color_paint_gradient_box(dc, box, gradient.turned(quarter));
}

void draw_in_style(HDC dc, const Scene& scene, const ElementRecord& element, const std::array<POINT, 4>& corners,
                   const std::function<void()>& draw_letters)
{
    const bool is_mirrored = element.has_style(style_mirrored);
    if (!element.has_style(style_mirrored | style_gradient | style_outline))
        return draw_letters();

    const UniquePen pen(CreatePen(PS_SOLID, 0, element.color));
    const UniqueBrush brush(CreateSolidBrush(element.color));
    const SavedDc saved(dc);
    SelectObject(dc, pen.get());
    SelectObject(dc, brush.get());
    if (is_mirrored)
        mirror(dc, scene, bounds(corners));

    const bool has_path = element.has_style(style_outline | style_gradient);
    if (has_path && element.has_state(state_opaque_text))
        fill_corners(dc, corners, element.color2);
    else if (element.has_style(style_gradient) && !element.has_style(style_transparent | style_outline))
        fill_corners(dc, corners, RGB(255, 255, 255));

    if (element.has_style(style_outline)) {
        make_path(dc, draw_letters);
        StrokePath(dc);
    } else if (element.has_style(style_gradient)) {
        fill_with_gradient(dc, scene.view, element, bounds(corners), draw_letters);
    } else if (scene.view.target == View::printer && !element.char_colors) {
        make_path(dc, draw_letters);  // printer drivers turn mirrored letters the wrong way
        FillPath(dc);
    } else {
        draw_letters();
    }
}
