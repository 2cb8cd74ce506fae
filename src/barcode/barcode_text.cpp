#include "barcode/barcode_text.h"

#include <algorithm>
#include <cmath>

#include "barcode/linear_encoders.h"

static constexpr double text_height = 11;     // modules
static constexpr double first_digit_x = 0.3;  // clear of the first bar, which begins at 7

// In set C each character stands for two digits.
static std::string code128_digits(std::string_view codes)
{
    std::string digits;
    for (const char code : codes)
        if (const int value = static_cast<unsigned char>(code) - 32; value < 100)
            digits += {static_cast<char>('0' + value / 10), static_cast<char>('0' + value % 10)};
    return digits;
}

static std::string readable(const std::string& data, Symbology symbology, const ReadableText& options)
{
    const std::string inner = data.size() > 2 ? data.substr(1, data.size() - 2) : std::string();
    switch (symbology) {
    case Symbology::codabar:
        return options.hides_start_stop ? inner : data;
    case Symbology::code128:
        if (data.front() == code128_start_c)
            return code128_digits(inner);
        return options.hides_start_stop ? inner : data;
    case Symbology::code93:  // its two check characters may be shifts, which have no letter
        return options.has_check_digit && data.size() > 2 ? data.substr(0, data.size() - 2) : data;
    case Symbology::code25:
        return options.has_check_digit && options.hides_start_stop ? data.substr(0, data.size() - 1) : data;
    default:
        return data;
    }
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

void bc_add_readable_text(BarSymbol& symbol, Symbology symbology, const ReadableText& options)
{
    const std::string& data = symbol.data;
    auto add = [&](double x, double y, size_t first, size_t count) {
        symbol.texts.push_back({x, y, text_height, data.substr(first, count)});
    };
    // Circular ones are laid out in fine steps, seen from the centre.
    const double step = symbology == Symbology::arc_mixed ? 0.625 / 6 : 1 / 6.0;
    auto add_inside = [&](int x, int y, int height) {
        const BarSymbol::Text digits = {symbol.width / 2 + x * step, symbol.height / 2 + y * step, height * step, data};
        if (symbology == Symbology::arc_mixed || lies_within_rings(digits, symbol))
            symbol.texts.push_back(digits);
    };

    switch (symbology) {
    case Symbology::ean13:
        add(first_digit_x, 80, 0, 1), add(13, 80, 1, 6), add(59, 80, 7, 6);
        if (!options.addon.empty())
            symbol.texts.push_back({120, 2, text_height, options.addon});
        break;
    case Symbology::ean8:
        add(13, 60, 0, 4), add(46, 60, 4, 4);
        break;
    case Symbology::upc_a:
        add(first_digit_x, 80, 0, 1), add(19, 80, 1, 5), add(64, 80, 6, 5), add(105, 80, 11, 1);
        break;
    case Symbology::upc_e:
        add(first_digit_x, 60, 0, 1), add(14, 60, 1, 6);
        symbol.texts.push_back({58, 62.7, 8, data.substr(7, 1)});  // small: four modules are left beside the bars
        break;
    case Symbology::code25_arc:
        if (data.size() <= 4)
            add_inside(-149, -35, 148);
        else if (data.size() == 6)
            add_inside(-148, -28, 94);
        else if (data.size() == 8 || data.size() == 10)
            add_inside(-120, -28, data.size() == 8 ? 48 : 40);
        break;
    case Symbology::arc_mixed: {
        const int below = data.size() == 4 ? 624 : 816;  // from the centre to the lower edge
        if (data.size() == 4)
            add_inside(-84, below - 160, 55), add_inside(-119, -28, 130);
        else
            add_inside(-94, below - 285, 55), add_inside(-240, -28, 148);
        break;
    }
    default:
        symbol.texts.push_back({static_cast<double>(static_cast<int>(symbol.width) / 4),
                                symbology == Symbology::codabar ? 40.0 : 33.0, text_height,
                                readable(data, symbology, options)});
    }
}
