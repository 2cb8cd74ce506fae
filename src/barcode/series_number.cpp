#include "barcode/series_number.h"

#include "barcode/check_characters.h"

std::string ser_count_on(const std::string& number, int64_t by, bool keep_width)
{
    const bool negative = number.starts_with('-');
    const std::string digits = number.substr(negative);
    if (!bc_is_digits(digits) || digits.size() > 17)
        return number;
    const int64_t value = std::strtoll(number.c_str(), nullptr, 10) + by;
    const std::string text = std::to_string(value);
    if (negative || value < 0)
        return text;

    constexpr size_t long_number = 8;  // an article's rather than a count
    const bool is_padded = digits[0] == '0' || digits.size() >= long_number || keep_width;
    const size_t width = is_padded ? digits.size() : 0;
    return text.size() < width ? std::string(width - text.size(), '0') + text : text;
}
