#include <algorithm>
#include <array>
#include <initializer_list>

#include "barcode/bar_row.h"
#include "barcode/check_characters.h"
#include "barcode/encoders.h"

// EAN and UPC: digits of 7 modules between guard bars that reach deeper than the others.

static constexpr int quiet_modules = 7, guard_rows = 8, text_rows = 3, text_height = 11;

// Each digit is a space, bar, space and bar of these widths. "A" patterns; "B" are the same from right to left.
static constexpr std::array<std::string_view, 10> digit_widths = {"3211", "2221", "2122", "1411", "1132",
                                                                  "1231", "1114", "1312", "1213", "3112"};

static void add_digits(BarRow& row, std::string_view digits, std::string_view sets)
{
    for (size_t i = 0; i < digits.size(); ++i) {
        std::string widths(digit_widths[digits[i] - '0']);
        if (sets[i] == 'B')
            std::reverse(widths.begin(), widths.end());
        row.add(widths, BarRow::space);
    }
}

static void add_right_digits(BarRow& row, std::string_view digits)
{
    for (const char digit : digits)
        row.add(digit_widths[digit - '0']);
}

static void add_guard(BarRow& row, std::string_view widths, BarRow::First first = BarRow::bar)
{
    row.height += guard_rows;
    row.add(widths, first);
    row.height -= guard_rows;
}

// Both halves have the same number of digits.
static BarRow two_halves(std::string_view digits, std::string_view left_sets, int height)
{
    const size_t half = left_sets.size();
    BarRow row{.position = quiet_modules, .height = height};
    add_guard(row, "111");
    add_digits(row, digits.substr(0, half), left_sets);
    add_guard(row, "11111", BarRow::space);
    add_right_digits(row, digits.substr(half));
    add_guard(row, "111");
    return row;
}

namespace {
struct ReadableDigits {
    double x;
    size_t first, count;
    double height = text_height;
};
}  // namespace
constexpr double first_digit_x = 0.3;  // clear of the first bar, which begins at 7

static BarSymbol finish(BarRow row, int white_modules, std::string data, const BarcodeOptions& options,
                        std::initializer_list<ReadableDigits> texts)
{
    BarSymbol symbol;
    symbol.width = row.position + white_modules;
    symbol.height = row.height + guard_rows + (options.show_text ? text_rows : 0);
    symbol.bars = std::move(row.bars);
    symbol.data = std::move(data);
    for (const auto& [x, first, count, height] : texts)
        if (options.show_text)  // on one line, whatever their height
            symbol.texts.push_back(
                {x, row.height + 0.9 * (text_height - height), height, symbol.data.substr(first, count)});
    return symbol;
}

// The first digits of the data with a fresh check digit; empty when there are too few.
static std::string with_check_digit(const std::string& data, size_t digits, char (*check)(std::string_view))
{
    const std::string number = data.substr(0, digits);
    const char check_digit = number.size() == digits ? check(number) : 0;
    return check_digit ? number + check_digit : std::string();
}

// Five digits to the right of the bars, with room for their text above
static void add_addon(BarSymbol& symbol, const BarcodeOptions& options)
{
    const std::string& digits = options.addon;
    static constexpr std::array<const char*, 10> sets = {"BBAAA", "BABAA", "BAABA", "BAAAB", "ABBAA",
                                                         "AABBA", "AAABB", "ABABA", "ABAAB", "AABAB"};
    auto value = [&](int i) { return digits[i] - '0'; };
    const int sum = 3 * (value(0) + value(2) + value(4)) + 9 * (value(1) + value(3));

    BarRow row{.position = 112, .top = 20, .height = 67};
    row.add("112");
    for (size_t i = 0; i < digits.size(); ++i) {
        if (i > 0)
            row.add("11", BarRow::space);
        add_digits(row, digits.substr(i, 1), std::string_view(sets[sum % 10]).substr(i, 1));
    }
    symbol.bars.insert(symbol.bars.end(), row.bars.begin(), row.bars.end());
    symbol.width += 64;
    if (options.show_text)
        symbol.texts.push_back({120, 2, text_height, digits});
}

std::optional<BarSymbol> bc_encode_ean13(const std::string& data, const BarcodeOptions& options)
{
    static constexpr std::array<const char*, 10> sets = {"AAAAAA", "AABABB", "AABBAB", "AABBBA", "ABAABB",
                                                         "ABBAAB", "ABBBAA", "ABABAB", "ABABBA", "ABBABA"};
    const std::string digits = with_check_digit(data, 12, bc_check_modulo10);
    if (digits.empty())
        return std::nullopt;
    const bool with_addon = !options.addon.empty();
    if (with_addon && (options.addon.size() != 5 || !bc_is_digits(options.addon)))
        return std::nullopt;

    BarRow row = two_halves(std::string_view(digits).substr(1), sets[digits[0] - '0'], 80);
    BarSymbol symbol = finish(std::move(row), 2, digits, options, {{first_digit_x, 0, 1}, {13, 1, 6}, {59, 7, 6}});
    if (with_addon)
        add_addon(symbol, options);
    return symbol;
}

std::optional<BarSymbol> bc_encode_ean8(const std::string& data, const BarcodeOptions& options)
{
    const std::string digits = with_check_digit(data, 7, bc_check_modulo10);
    if (digits.empty())
        return std::nullopt;
    return finish(two_halves(digits, "AAAA", 60), 2, digits, options, {{13, 0, 4}, {46, 4, 4}});
}

std::optional<BarSymbol> bc_encode_upca(const std::string& data, const BarcodeOptions& options)
{
    const std::string digits = with_check_digit(data, 11, bc_check_modulo10);
    if (digits.empty())
        return std::nullopt;
    // White modules for the last digit, which is printed beside the bars. Label files hold it twice.
    return finish(two_halves(digits, "AAAAAA", 80), 2 + 7, digits + digits.back(), options,
                  {{first_digit_x, 0, 1}, {19, 1, 5}, {64, 6, 5}, {105, 11, 1}});
}

std::optional<BarSymbol> bc_encode_upce(const std::string& data, const BarcodeOptions& options)
{
    static constexpr std::array<const char*, 10> sets = {"BBBAAA", "BBABAA", "BBAABA", "BBAAAB", "BABBAA",
                                                         "BAABBA", "BAAABB", "BABABA", "BABAAB", "BAABAB"};
    const std::string digits = with_check_digit(data, 7, bc_check_upc_e);
    if (digits.empty())
        return std::nullopt;

    BarRow row{.position = quiet_modules, .height = 60};
    add_guard(row, "111");
    add_digits(row, std::string_view(digits).substr(1, 6), sets[digits.back() - '0']);
    add_guard(row, "111111", BarRow::space);
    constexpr double small = 8;  // four modules are left beside the bars
    return finish(std::move(row), 4, digits, options, {{first_digit_x, 0, 1}, {14, 1, 6}, {58, 7, 1, small}});
}
