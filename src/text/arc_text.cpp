#include "text/arc_text.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "support/gdi.h"
#include "support/measure.h"
#include "text/char_color_presets.h"
#include "text/letters.h"
#include "text/text_metrics.h"

constexpr double degree = std::numbers::pi / 180;

// Tenths of degrees for a font. Printer and display build letters that lie exactly along an axis in another way than
// all others, which shows in a row: half a degree more makes them alike.
static int font_turn(double degrees)
{
    const int tenths = cut(degrees * 10);
    return static_cast<int>(degrees) % 90 == 0 ? tenths + 5 : tenths;
}

namespace {
// Letters side by side on the line along which one reads. Angles are radians, counter-clockwise from the right end.
struct Bow {
    POINT centre;
    double start, turn;  // of the first letter, and from it to the next dot
    double length;       // dots
    double direction;    // -1 clockwise

    POINT at(double dots, double reach) const
    {
        const double angle = start + turn * dots;
        return {rounded(centre.x + std::cos(angle) * reach), rounded(centre.y - std::sin(angle) * reach)};
    }
    // All along the text, first above it and then back below it: clockwise, as the outlines of letters run
    std::vector<POINT> band(double top, double bottom) const
    {
        constexpr int steps = 100;
        std::vector<POINT> border;
        for (int i = 0; i <= steps; ++i)
            border.push_back(at(length * i / steps, top));
        for (int i = steps; i >= 0; --i)
            border.push_back(at(length * i / steps, bottom));
        return border;
    }
};
}  // namespace

static double length_in_dots(const ElementRecord& element)
{
    const std::vector<int> advances = text_char_advances(element);
    return std::accumulate(advances.begin(), advances.end(), 0);
}

// The angle of an element tells where it would begin on the circle itself. There letters are set wider or closer than
// on the line where they stand, and only their middle is the same.
static Bow bow_of(const ElementRecord& element, const ArcPlace& place)
{
    const FontMetrics& font = text_select_element_font(element);
    const double below = 1 - static_cast<double>(font.ascent) / std::max(font.cell_height, 1);
    const double reading_line = place.radius + place.letter_height * (place.is_lower ? 1 - below : below);
    const double length = length_in_dots(element), direction = place.is_lower ? 1 : -1;
    const double on_circle = direction * place.px_per_dot / place.radius,
                 turn = direction * place.px_per_dot / reading_line;
    return {place.centre, (180 - place.start_angle) * degree + (on_circle - turn) * length / 2, turn, length,
            direction};
}

double text_arc_first_letter(const ElementRecord& element, const ArcPlace& place)
{
    return place.radius < 1 ? 0 : 180 - bow_of(element, place).start / degree - place.start_angle;
}

std::vector<POINT> text_arc_outline(const ElementRecord& element, const ArcPlace& place)
{
    const double outer = place.radius + place.letter_height, inner = place.radius;
    return bow_of(element, place).band(place.is_lower ? inner : outer, place.is_lower ? outer : inner);
}

void text_draw_arc_ground(HDC dc, const ElementRecord& element, const ArcPlace& place)
{
    const std::vector<POINT> border = text_arc_outline(element, place);
    const UniqueBrush brush(CreateSolidBrush(element.ground_color()));
    const Selected selected(dc, brush.get()), no_pen(dc, GetStockObject(NULL_PEN));
    Polygon(dc, border.data(), static_cast<int>(border.size()));
}

// In one piece from the first letter to the last
static void draw_lines(HDC dc, const ElementRecord& element, const LOGFONTA& font, const Bow& bow, double reach)
{
    const UniqueFont level(CreateFontIndirectA(&font));
    const Selected letters(dc, level.get());
    const UniqueBrush brush(CreateSolidBrush(GetTextColor(dc)));
    const Selected selected(dc, brush.get()), no_pen(dc, GetStockObject(NULL_PEN));
    for (const auto& [top, bottom] : text_writing_lines(dc, element)) {
        const std::vector<POINT> border = bow.band(reach + bow.direction * top, reach + bow.direction * bottom);
        Polygon(dc, border.data(), static_cast<int>(border.size()));
    }
}

void text_draw_arc_text(HDC dc, const ElementRecord& element, const LOGFONTA& font, const ArcPlace& place,
                        const WriteInColor& write_in_color)
{
    if (place.radius < 1)
        return;
    const Bow bow = bow_of(element, place);
    const double reach = place.is_lower ? place.radius : place.radius + place.letter_height;  // to the tops of letters
    const FontMetrics& metrics = text_select_element_font(element);
    const std::vector<int> advances = text_char_advances(element);
    const bool has_colors = text_has_char_colors(element);
    ElementRecord letters = element;
    letters.set_underlined(false), letters.set_struck_out(false);

    double position = 0;  // dots
    LOGFONTA turned = font;
    for (size_t i = 0; i < element.text.size(); ++i) {
        const double half = metrics.width(element.text[i]) / 2.0;
        const double angle = bow.start + bow.turn * (position + half), reading = angle + bow.direction * 90 * degree;
        turned.lfEscapement = turned.lfOrientation = font_turn(reading / degree);
        const UniqueFont letter_font(CreateFontIndirectA(&turned));
        const Selected selected(dc, letter_font.get());
        const double half_px = half * place.px_per_dot;  // it stands upright at its middle
        const POINT start = {rounded(place.centre.x + std::cos(angle) * reach - std::cos(reading) * half_px),
                             rounded(place.centre.y - std::sin(angle) * reach + std::sin(reading) * half_px)};
        const auto write = [&] {
            text_write_letters(dc, letters, start, turned.lfEscapement / 10.0, {&element.text[i], 1});
        };
        if (has_colors)
            write_in_color((*element.char_colors)[static_cast<unsigned char>(element.text[i])], write);
        else
            write();
        position += advances[i];
    }
    const auto draw = [&] { draw_lines(dc, element, font, bow, reach); };
    if (has_colors)
        write_in_color(element.color, draw);
    else
        draw();
}

// Half of what the text takes of its circle, in degrees
static double half_of_arc(const ElementRecord& text)
{
    const int radius = text.arc_extra ? text.arc_extra : text.arc_radius;
    return radius > 0 ? length_in_dots(text) / dots_per_unit / radius / degree / 2 : 90;
}

double text_arc_middle(const ElementRecord& text)
{
    return text.angle + (text.has_style(style_arc_other_side) ? -half_of_arc(text) : half_of_arc(text));
}

void text_take_whole_circle(ElementRecord& text)
{
    if (text.kind == ElementKind::text)  // series keep something else there
        text.set_half_circle(0);
}

double text_arc_turn(const ElementRecord& text)
{
    const int upright = text.has_style(style_arc_other_side) ? 270 : 90;
    const double turn = std::fmod(text_arc_middle(text) - upright, 360);
    return turn < 0 ? turn + 360 : turn;
}

void text_set_arc_middle(ElementRecord& text, double degrees)
{
    const double half = half_of_arc(text);
    const int angle = nearest(degrees + (text.has_style(style_arc_other_side) ? half : -half));
    text.angle = (angle % 360 + 360) % 360;
}

void text_keep_arc_middle(const ElementRecord& before, ElementRecord& text)
{
    // Whole degrees, or each letter of a word would move it a little
    if (text.is_arc_text() && half_of_arc(before) != half_of_arc(text))
        text_set_arc_middle(text, std::round(text_arc_middle(before)));
}

float text_arc_amount(const ElementRecord& element, bool is_lower)
{
    const std::vector<int> advances = text_char_advances(element);
    const int space = text_select_element_font(element).space(), letters = static_cast<int>(advances.size()) + 1;
    double length = space + 1.5;
    for (const int advance : advances)
        length += advance + space + 1.5;
    if (length < 620)
        length -= letters;
    else if (length > 1240)
        length += letters;
    return static_cast<float>(std::max(length / (is_lower ? 1060 : 580), 0.1));
}
