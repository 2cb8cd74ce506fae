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

    const size_t width = digits.size();
    const size_t zeros = std::min(digits.find_first_not_of('0'), width - 1), significant = width - zeros;
    size_t wanted = width;
    if (text.size() < significant && width < 8 && !keep_width)
        wanted = zeros + text.size();
    return text.size() < wanted ? std::string(wanted - text.size(), '0') + text : text;
}
