#include "database/text_values.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

static std::optional<double> date_value(const std::string& text)
{
    int day = 0, month = 0, year = 0, length = 0;
    const int read = sscanf(text.c_str(), "%2d.%2d.%4d%n", &day, &month, &year, &length);
    const bool is_date = day >= 1 && day <= 31 && month >= 1 && month <= 12;
    if (read != 3 || length != static_cast<int>(text.size()) || !is_date)
        return std::nullopt;
    if (year < 100)
        year += year < 30 ? 2000 : 1900;  // as Excel does
    return year * 10000 + month * 100 + day;
}

std::optional<double> dbs_value_of_text(std::string text)
{
    if (const auto date = date_value(text))
        return date;
    bool is_german = text.find(',') != std::string::npos;  // then dots only group the digits
    if (text.ends_with(" €")) {
        text.resize(text.size() - 2);
        const size_t last_dot = text.rfind('.');
        is_german |= last_dot != std::string::npos && text.size() - last_dot == 4;  // "1.050 €"
    }
    if (is_german) {
        std::erase(text, '.');
        std::ranges::replace(text, ',', '.');
    }
    const bool is_code = text.size() > 1 && text[0] == '0' && text[1] != '.';
    if (text.empty() || is_code || text.find_first_not_of("-.0123456789") != std::string::npos)
        return std::nullopt;
    char* end = nullptr;
    const double number = strtod(text.c_str(), &end);
    return *end == '\0' ? std::optional(number) : std::nullopt;
}
