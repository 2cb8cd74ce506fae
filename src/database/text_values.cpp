#include "database/text_values.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <regex>
#include <utility>

static std::optional<double> date_value(const std::string& text, const std::map<std::string, int>& years)
{
    int day = 0, month = 0, year = 0, length = 0;
    const int read = sscanf(text.c_str(), "%2d.%2d.%4d%n", &day, &month, &year, &length);
    const bool is_date = day >= 1 && day <= 31 && month >= 1 && month <= 12;
    if (read != 3 || length != static_cast<int>(text.size()) || !is_date)
        return std::nullopt;
    constexpr int year_of_times = 1899;  // such as "08.10.30": sheets begin to count there
    const auto told = years.find(text);
    if (told != years.end() && told->second == year_of_times)
        return std::nullopt;
    if (told != years.end())
        year = told->second;
    else if (year < 100)
        year += year < 30 ? 2000 : 1900;  // as Excel does
    return year * 10000 + month * 100 + day;
}

// "1.050", also with a sign, decimals or a unit
static bool has_grouped_digits(const std::string& text)
{
    static const std::regex grouped("[-+]?[1-9][0-9]{0,2}(\\.[0-9]{3})+(,[0-9]*)?[ €%]*");
    return std::regex_match(text, grouped);
}

ColumnValues::ColumnValues(const std::vector<std::string>& texts, std::map<std::string, int> years_of_short_dates)
    : years_(std::move(years_of_short_dates))
{
    bool may_group = true, is_certain = false;
    for (const std::string& text : texts) {
        if (text.find_first_not_of("+-.,0123456789 €%") != std::string::npos)
            continue;  // such as "k. A."
        const auto dots = std::ranges::count(text, '.');
        may_group &= dots == 0 || has_grouped_digits(text);
        is_certain |= !text.empty() && (dots != 1 || text.ends_with(" €") || text.find(',') != std::string::npos);
    }
    dots_group_digits_ = may_group && is_certain;
}

std::optional<double> ColumnValues::value(std::string text) const
{
    if (const auto date = date_value(text, years_))
        return date;
    if (text.find(',') != std::string::npos || (dots_group_digits_ && has_grouped_digits(text))) {
        std::erase(text, '.');
        std::ranges::replace(text, ',', '.');
    }
    text.resize(text.find_last_not_of(" €%") + 1);
    const bool is_code = text.size() > 1 && text[0] == '0' && text[1] != '.';
    if (text.empty() || is_code || text.find_first_not_of("+-.0123456789") != std::string::npos)
        return std::nullopt;
    char* end = nullptr;
    const double number = strtod(text.c_str(), &end);
    return *end == '\0' ? std::optional(number) : std::nullopt;
}

std::string dbs_text_in_order(const std::string& text)
{
    constexpr std::string_view digits = "0123456789";
    std::string ordered;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool goes_on = i > 0 && (text[i - 1] == ',' || digits.find(text[i - 1]) != digits.npos);
        if (!goes_on && text[i] >= '1' && text[i] <= '9') {  // numbers of more digits are greater
            const size_t count = std::min(text.find_first_not_of(digits, i), text.size()) - i;
            ordered += std::string(count / 9, '9') + digits[count % 9];
        }
        ordered += text[i];
    }
    return ordered;
}
