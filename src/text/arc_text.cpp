#include "text/arc_text.h"

#include <cmath>
#include <numbers>
#include <numeric>

#include "support/gdi.h"
#include "support/measure.h"
#include "text/letters.h"
#include "text/text_metrics.h"

// Tenths of degrees for a font. Printer and display build letters that lie exactly along an axis in another way than
// all others, which shows in a row: half a degree more makes them alike.
static int font_turn(double degrees)
{
    const int tenths = cut(degrees * 10);
    return static_cast<int>(degrees) % 90 == 0 ? tenths + 5 : tenths;
}

std::vector<POINT> text_arc_outline(const ElementRecord& element, const ArcPlace& place)
{
    const std::vector<int> advances = text_char_advances(element);
    const double start = (180 - place.start_angle) * std::numbers::pi / 180, direction = place.is_lower ? 1 : -1;
    const double length = std::accumulate(advances.begin(), advances.end(), 0) * place.px_per_dot / place.radius;
    constexpr int steps = 100;
    std::vector<POINT> border;
    for (int i = 0; i <= 2 * steps + 1; ++i) {  // along the outer edge and back along the inner one
        const bool is_outer = i <= steps;
        const double angle = start + direction * length * (is_outer ? i : 2 * steps + 1 - i) / steps;
        const int reach = is_outer ? place.radius + place.letter_height : place.radius;
        border.push_back(
            {rounded(place.centre.x + std::cos(angle) * reach), rounded(place.centre.y - std::sin(angle) * reach)});
    }
    return border;
}

void text_draw_arc_ground(HDC dc, const ElementRecord& element, const ArcPlace& place)
{
    const std::vector<POINT> border = text_arc_outline(element, place);
    const UniqueBrush brush(CreateSolidBrush(element.color2));
    const Selected selected(dc, brush.get()), no_pen(dc, GetStockObject(NULL_PEN));
    Polygon(dc, border.data(), static_cast<int>(border.size()));
}

void text_draw_arc_text(HDC dc, const ElementRecord& element, const LOGFONTA& font, const ArcPlace& place,
                        const WriteInColor& write_in_color)
{
    if (place.radius < 1)
        return;
    const double reach = place.is_lower ? place.radius : place.radius + place.letter_height;
    const double direction = place.is_lower ? 1 : -1;
    const std::vector<int> advances = text_char_advances(element);

    double angle = (180 - place.start_angle) * std::numbers::pi / 180;  // counter-clockwise from the right end
    LOGFONTA turned = font;
    for (size_t i = 0; i < element.text.size(); ++i) {
        turned.lfEscapement = turned.lfOrientation = font_turn(angle * 180 / std::numbers::pi + direction * 90);
        const UniqueFont letter_font(CreateFontIndirectA(&turned));
        const Selected selected(dc, letter_font.get());
        const POINT start = {rounded(place.centre.x + std::cos(angle) * reach),
                             rounded(place.centre.y - std::sin(angle) * reach)};
        const auto write = [&] {
            text_write_letters(dc, element, start, turned.lfEscapement / 10.0, {&element.text[i], 1});
        };
        if (element.has_state(state_char_colors) && element.char_colors)
            write_in_color((*element.char_colors)[static_cast<unsigned char>(element.text[i])], write);
        else
            write();
        angle += direction * advances[i] * place.px_per_dot / place.radius;
    }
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
