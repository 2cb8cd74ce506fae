#include "barcode/barcode_text.h"

#include <algorithm>
#include <cmath>

#include "barcode/encoders.h"

static constexpr double text_height = 11;     // modules
static constexpr double first_digit_x = 0.3;  // clear of the first bar, which begins at 7

// ---- Below the bars

static void add_below(BarSymbol& symbol, std::string text, double y = 33)
{
    const auto [first, last] = bc_span_of_bars(symbol);
    symbol.texts.push_back({(first + last) / 2, y, text_height, std::move(text), true});
}

static std::string without_ends(const std::string& data, size_t first, size_t last)
{
    return data.size() > first + last ? data.substr(first, data.size() - first - last) : std::string();
}

void bc_add_text_below(BarSymbol& symbol, const ReadableText&) { add_below(symbol, symbol.data); }

void bc_add_codabar_text(BarSymbol& symbol, const ReadableText& options)
{
    add_below(symbol, options.hides_start_stop ? without_ends(symbol.data, 1, 1) : symbol.data, 40);
}

// Its two check characters may be shifts, which have no letter.
void bc_add_code93_text(BarSymbol& symbol, const ReadableText& options)
{
    add_below(symbol, options.has_check_digit ? without_ends(symbol.data, 0, 2) : symbol.data);
}

std::string bc_code128_digits(std::string_view codes)
{
    std::string digits;
    for (const char code : codes)
        if (const int value = static_cast<unsigned char>(code) - 32; value < 100)
            digits += {static_cast<char>('0' + value / 10), static_cast<char>('0' + value % 10)};
    return digits;
}

void bc_add_code128_text(BarSymbol& symbol, const ReadableText& options)
{
    const std::string inner = without_ends(symbol.data, 1, 1);
    if (symbol.data.starts_with(code128_start_c))
        add_below(symbol, bc_code128_digits(inner));
    else
        add_below(symbol, options.hides_start_stop ? inner : symbol.data);
}

// ---- Between the guard bars

static void add_digits(BarSymbol& symbol, double x, double y, size_t first, size_t count, double height = text_height)
{
    symbol.texts.push_back({x, y, height, symbol.data.substr(first, count)});
}

void bc_add_ean13_text(BarSymbol& symbol, const ReadableText& options)
{
    add_digits(symbol, first_digit_x, 80, 0, 1);
    add_digits(symbol, 13, 80, 1, 6);
    add_digits(symbol, 59, 80, 7, 6);
    if (!options.addon.empty())
        symbol.texts.push_back({120, 2, text_height, options.addon});
}

void bc_add_ean8_text(BarSymbol& symbol, const ReadableText&)
{
    add_digits(symbol, 13, 60, 0, 4);
    add_digits(symbol, 46, 60, 4, 4);
}

void bc_add_upca_text(BarSymbol& symbol, const ReadableText&)
{
    add_digits(symbol, first_digit_x, 80, 0, 1);
    add_digits(symbol, 19, 80, 1, 5);
    add_digits(symbol, 64, 80, 6, 5);
    add_digits(symbol, 105, 80, 11, 1);
}

void bc_add_upce_text(BarSymbol& symbol, const ReadableText&)
{
    add_digits(symbol, first_digit_x, 60, 0, 1);
    add_digits(symbol, 14, 60, 1, 6);
    add_digits(symbol, 58, 62.7, 7, 1, 8);  // small: four modules are left beside the bars
}

// ---- Inside the rings, laid out in fine steps from the centre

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

void bc_add_text_in_rings(BarSymbol& symbol, const ReadableText&)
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

void bc_add_arc_mixed_text(BarSymbol& symbol, const ReadableText&)
{
    constexpr double step = 0.625 / 6;
    const bool four = symbol.data.size() == 4;
    const int below = four ? 624 : 816;  // from the centre to the lower edge
    symbol.texts.push_back(four ? inside(symbol, step, -84, below - 160, 55)
                                : inside(symbol, step, -94, below - 285, 55));
    symbol.texts.push_back(four ? inside(symbol, step, -119, -28, 130) : inside(symbol, step, -240, -28, 148));
}
