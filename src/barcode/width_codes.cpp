#include <algorithm>
#include <array>

#include "barcode/bar_row.h"
#include "barcode/check_characters.h"
#include "barcode/code25_widths.h"
#include "barcode/encoders.h"

// Codabar, Code 39, Code 93, Code 128 and Code 2/5: any number of characters between a start and a stop pattern.

static constexpr int text_rows = 10;

// As much white stands behind the bars as before them. Label files mostly count more to their width.
static BarSymbol finish(BarRow row, int width_in_files, std::string data, const BarcodeOptions& options,
                        std::string text, double text_y = 33)
{
    BarSymbol symbol;
    symbol.bars = std::move(row.bars);
    const auto [first, last] = bc_span_of_bars(symbol);
    symbol.width = std::min<double>(last + first, width_in_files);
    symbol.white_in_files = width_in_files - symbol.width;
    symbol.height = row.height + (options.show_text ? text_rows : 0);
    symbol.data = std::move(data);
    constexpr double text_height = 11;
    if (options.show_text)
        symbol.texts.push_back({(first + last) / 2, text_y, text_height, std::move(text), true});
    return symbol;
}

static std::string with_check(const std::string& text, const BarcodeOptions& options, char (*check)(std::string_view))
{
    return options.check_digit ? text + check(text) : text;
}

std::string bc_without_ends(const std::string& data, size_t first, size_t last)
{
    return data.size() > first + last ? data.substr(first, data.size() - first - last) : std::string();
}

// ---- Codabar

static constexpr std::array<const char*, 20> codabar_widths = {
    "1111133", "1111331", "1113113", "3311111", "1131131", "3111131", "1311113", "1311311", "1331111", "3113111",
    "1113311", "1133111", "3111313", "3131113", "3131311", "1131313", "1133131", "1313113", "1113133", "1113331"};

std::optional<BarSymbol> bc_encode_codabar(const std::string& text, const BarcodeOptions& options)
{
    if (text.size() < 2)
        return std::nullopt;
    std::string data = text;
    if (options.check_digit)
        data.insert(data.end() - 1, bc_check_codabar(text));

    BarRow row{.position = 8, .height = 40};
    for (const char character : data) {
        const size_t index = codabar_characters.find(character);
        if (index == std::string_view::npos)
            return std::nullopt;
        row.add(codabar_widths[index]);
        row.position += 1;
    }
    return finish(row, padded_width(row.position), data, options,
                  options.hide_start_stop ? bc_without_ends(data, 1, 1) : data, 40);
}

// ---- Code 39

// Three of nine elements are wide: two bars as in Code 2/5, and the space that tells the group of ten. The last four
// characters have three wide spaces instead.
static std::string code39_widths(char character)
{
    static constexpr std::string_view groups = "1234567890ABCDEFGHIJKLMNOPQRSTUVWXYZ-. *", wide_spaces = "$/+%";
    std::string widths = "111111111";
    if (const size_t index = groups.find(character); index != std::string_view::npos) {
        const std::string_view bars = code25_widths[(index + 1) % 10];
        for (size_t i = 0; i < bars.size(); ++i)
            widths[2 * i] = bars[i];
        static constexpr int wide_space[] = {3, 5, 7, 1};
        widths[wide_space[index / 10]] = '3';
        return widths;
    }
    const size_t index = wide_spaces.find(character);
    if (index == std::string_view::npos)
        return {};
    for (size_t space = 0; space < 4; ++space)
        widths[2 * space + 1] = space == 3 - index ? '1' : '3';
    return widths;
}

std::optional<BarSymbol> bc_encode_code39(const std::string& text, const BarcodeOptions& options)
{
    std::string data = with_check(text, options, bc_check_code39);

    BarRow row{.position = 5, .height = 34};
    for (const char character : "*" + data + "*") {
        const std::string widths = code39_widths(character);
        if (widths.empty())
            return std::nullopt;
        row.add(widths);
        row.position += 1;
    }
    const int width_in_files = (row.position + 7) / 8 * 8;
    return finish(std::move(row), width_in_files, data, options, data);
}

// ---- Code 93

static constexpr std::array<const char*, 47> code93_widths = {
    "131112", "111213", "111312", "111411", "121113", "121212", "121311", "111114", "131211", "141111",  // 0 to 9
    "211113", "211212", "211311", "221112", "221211", "231111", "112113", "112212", "112311", "122112",  // A to J
    "132111", "111123", "111222", "111321", "121122", "131121", "212112", "212211", "211122", "211221",  // K to T
    "221121", "222111", "112122", "112221", "122121", "123111",                                          // U to Z
    "121131", "311112", "311211", "321111", "112131", "113121", "211131",  // - . blank $ / + %
    "121221", "312111", "311121", "122211"};                               // shifts
static constexpr const char* code93_start = "111141";

std::optional<BarSymbol> bc_encode_code93(const std::string& text, const BarcodeOptions& options)
{
    std::string data = text;
    if (options.check_digit) {
        data += bc_check_code93(data, 20);
        data += bc_check_code93(data, 15);
    }
    BarRow row{.position = 5, .height = 34};
    row.add(code93_start);
    for (const char character : data) {
        const size_t index = code93_characters.find(character);
        if (index != std::string_view::npos)
            row.add(code93_widths[index]);
        else if (character == '*')
            row.add(code93_start);
        else
            return std::nullopt;
    }
    row.add(code93_start);
    row.add("1");
    // Its check characters may be shifts, which have no letter.
    return finish(row, padded_width(row.position), data, options,
                  options.has_check ? bc_without_ends(data, 0, 2) : data);
}

// ---- Code 128

static constexpr std::array<const char*, 106> code128_widths = {
    "212222", "222122", "222221", "121223", "121322", "131222", "122213", "122312", "132212", "221213", "221312",
    "231212", "112232", "122132", "122231", "113222", "123122", "123221", "223211", "221132", "221231", "213212",
    "223112", "312131", "311222", "321122", "321221", "312212", "322112", "322211", "212123", "212321", "232121",
    "111323", "131123", "131321", "112313", "132113", "132311", "211313", "231113", "231311", "112133", "112331",
    "132131", "113123", "113321", "133121", "313121", "211331", "231131", "213113", "213311", "213131", "311123",
    "311321", "331121", "312113", "312311", "332111", "314111", "221411", "431111", "111224", "111422", "121124",
    "121421", "141122", "141221", "112214", "112412", "122114", "122411", "142112", "142211", "241211", "221114",
    "413111", "241112", "134111", "111242", "121142", "121241", "114212", "124112", "124211", "411212", "421112",
    "421211", "212141", "214121", "412121", "111143", "111341", "131141", "114113", "114311", "411113", "411311",
    "113141", "114131", "311141", "411131", "211412", "211214", "211232"};
static constexpr const char* code128_stop = "2331112";

std::string bc_code128_digits(std::string_view codes)
{
    std::string digits;
    for (const char code : codes)
        if (const int value = static_cast<unsigned char>(code) - 32; value < 100)
            digits += {static_cast<char>('0' + value / 10), static_cast<char>('0' + value % 10)};
    return digits;
}

std::optional<BarSymbol> bc_encode_code128(const std::string& text, const BarcodeOptions& options)
{
    std::string data = with_check(text, options, bc_check_code128);

    BarRow row{.position = 5, .height = 34};
    for (const char character : data) {
        const int value = static_cast<unsigned char>(character) - 32;
        if (value < 0 || value >= static_cast<int>(code128_widths.size()))
            return std::nullopt;
        row.add(code128_widths[value]);
    }
    row.add(code128_stop);
    const std::string inner = bc_without_ends(data, 1, 1);
    return finish(row, padded_width(row.position), data, options,
                  data.starts_with(code128_start_c) ? bc_code128_digits(inner)
                  : options.hide_start_stop         ? inner
                                                    : data);
}

// ---- Code 2/5

std::string code25_interleaved_widths(std::string_view digits)
{
    if (!bc_is_digits(digits) || digits.size() % 2)
        return {};
    std::string widths = "1111";
    for (size_t pair = 0; pair < digits.size(); pair += 2)
        for (size_t i = 0; i < 5; ++i) {
            widths += code25_widths[digits[pair] - '0'][i];
            widths += code25_widths[digits[pair + 1] - '0'][i];
        }
    return widths + "311";
}

std::optional<BarSymbol> bc_encode_code25_industrial(const std::string& text, const BarcodeOptions& options)
{
    std::string data = with_check(text, options, bc_check_modulo10);
    if (!bc_is_digits(data))
        return std::nullopt;

    BarRow row{.position = 0, .height = 34};
    row.add("313111");
    for (const char digit : data)
        for (const char bar : code25_widths[digit - '0'])
            row.add(std::string{bar, '1'});
    row.add("311131");
    return finish(row, padded_width(row.position), data, options, data);
}

std::optional<BarSymbol> bc_encode_code25_interleaved(const std::string& text, const BarcodeOptions& options)
{
    std::string data = with_check(text, options, bc_check_modulo10);
    const std::string widths = code25_interleaved_widths(data);
    if (widths.empty())
        return std::nullopt;

    BarRow row{.position = 0, .height = 34};
    row.add(widths);
    return finish(row, padded_width(row.position), data, options, data);
}
