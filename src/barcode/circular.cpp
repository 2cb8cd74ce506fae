#include "barcode/circular.h"

#include <algorithm>
#include <cmath>

#include "barcode/check_characters.h"
#include "barcode/code25_widths.h"
#include "barcode/encoders.h"

ArcGeometry bc_arc_geometry(const ElementRecord& element)
{
    return {.inner_radius = element.inner_radius(),
            .start_angle = element.start_angle(),
            .end_angle = element.end_angle(),
            .from_outside = element.begins_outside()};
}

void bc_set_arc_geometry(ElementRecord& element, const ArcGeometry& geometry)
{
    element.set_rings(geometry.inner_radius, geometry.start_angle, geometry.end_angle, geometry.from_outside);
}

static std::optional<BarSymbol> draw_rings(const std::string& digits, const ArcGeometry& geometry)
{
    const std::string widths = code25_interleaved_widths(digits);
    if (widths.empty() || geometry.inner_radius < 0 || geometry.inner_radius > largest_arc_radius)
        return std::nullopt;

    int end = 0;
    for (const char width : widths)
        end += width - '0';
    const int depth = padded_width(end);  // of all rings together, with the white ones outside
    const int radius = geometry.inner_radius + depth;

    BarSymbol symbol;
    symbol.width = symbol.height = 2 * radius;
    symbol.data = digits;
    int sweep = geometry.end_angle - geometry.start_angle;
    if (sweep <= 0)
        sweep += 360;
    int module = 0;
    bool black = true;
    for (const char digit : widths) {
        const int width = digit - '0';
        const int ring = geometry.from_outside ? depth - 8 - module - width : module;
        if (black)
            symbol.rings.push_back({double(radius), double(radius), double(geometry.inner_radius + ring), double(width),
                                    geometry.start_angle, sweep});
        module += width;
        black = !black;
    }
    return symbol;
}

// ---- What people read inside the rings, laid out in fine steps from the centre

static BarSymbol::Text inside(const BarSymbol& symbol, double step, int x, int y, int height)
{
    return {symbol.width / 2 + x * step, symbol.height / 2 + y * step, height * step, symbol.data};
}

// Digits on the rings would make both unreadable.
static bool lies_within_rings(const BarSymbol::Text& digits, const BarSymbol& symbol)
{
    constexpr double digit_width = 0.556, top = 0.19, baseline = 0.905;  // of Arial, in its character height
    const double x = digits.x - symbol.width / 2, y = digits.y - symbol.height / 2, height = digits.height;
    const double right = x + digit_width * height * static_cast<double>(digits.characters.size());
    const double reach = std::hypot(std::max(-x, right), std::max(-y - top * height, y + baseline * height));
    return std::ranges::all_of(symbol.rings, [=](const BarSymbol::Ring& ring) { return ring.inner_radius >= reach; });
}

static void add_text(BarSymbol& symbol)
{
    const size_t digits = symbol.data.size();
    if (digits > 10)
        return;
    constexpr double step = 1 / 6.0;
    const BarSymbol::Text text = digits <= 4   ? inside(symbol, step, -149, -35, 148)
                                 : digits == 6 ? inside(symbol, step, -148, -28, 94)
                                               : inside(symbol, step, -120, -28, digits == 8 ? 48 : 40);
    if (lies_within_rings(text, symbol))
        symbol.texts.push_back(text);
}

static void add_texts_of_halves(BarSymbol& symbol)
{
    constexpr double step = 0.625 / 6;
    const bool four = symbol.data.size() == 4;
    const int below = four ? 624 : 816;  // from the centre to the lower edge
    symbol.texts.push_back(four ? inside(symbol, step, -84, below - 160, 55)
                                : inside(symbol, step, -94, below - 285, 55));
    symbol.texts.push_back(four ? inside(symbol, step, -119, -28, 130) : inside(symbol, step, -240, -28, 148));
}

// ---- The two codes

std::optional<BarSymbol> bc_encode_code25_arc(const std::string& digits, const BarcodeOptions& options)
{
    auto symbol = draw_rings(options.check_digit ? digits + bc_check_modulo10(digits) : digits, options.geometry);
    if (symbol && options.show_text)
        add_text(*symbol);
    return symbol;
}

static void scale(BarSymbol& symbol, double factor)
{
    symbol.width *= factor, symbol.height *= factor;
    for (BarSymbol::Bar& bar : symbol.bars)
        bar.x *= factor, bar.y *= factor, bar.width *= factor, bar.height *= factor;
    for (BarSymbol::Ring& ring : symbol.rings)
        ring.centre_x *= factor, ring.centre_y *= factor, ring.inner_radius *= factor, ring.width *= factor;
}

std::optional<BarSymbol> bc_encode_arc_mixed(const std::string& digits, const BarcodeOptions& options)
{
    const bool four = digits.size() == 4;
    if (!four && digits.size() != 6)
        return std::nullopt;
    // Halves of three digits become four by a digit that tells the side.
    const std::string left = four ? digits.substr(0, 2) : "0" + digits.substr(0, 3);
    const std::string right = four ? digits.substr(2) : "4" + digits.substr(3);
    const int radius = 64;
    auto symbol = draw_rings(left, {radius, 90, 220});
    const auto other = draw_rings(right, {radius, 320, 90});
    const auto row = bc_encode_code39(digits, {.check_digit = false});
    if (!symbol || !other || !row)
        return std::nullopt;

    for (BarSymbol::Ring ring : other->rings) {
        ring.centre_x += 2;
        symbol->rings.push_back(ring);
    }
    // The straight row fills the gap at the bottom.
    const double x = four ? 41 : 69.8, y = four ? 162.2 : 200, width = four ? 125 : 133.3, height = four ? 25 : 28.3;
    const double module = width / row->width, line = height / row->height;
    for (const BarSymbol::Bar& bar : row->bars)
        symbol->bars.push_back({x + bar.x * module, y, bar.width * module, bar.height * line});
    symbol->data = digits;
    scale(*symbol, 0.625);  // to the size of a CD's middle
    if (options.show_text)
        add_texts_of_halves(*symbol);
    return symbol;
}
