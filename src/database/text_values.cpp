#include "database/text_values.h"

#include <windows.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <regex>
#include <utility>

#include "support/german.h"
#include "support/text.h"

// "31. Januar 2005" as "31. 1.2005", "Januar 2005" as "1/2005", "Januar" as "1/"
static std::string with_month_number(const std::string& date)
{
    static const std::vector<std::string> names = [] {
        std::vector<std::string> found;
        for (const LCTYPE first : {LOCALE_SMONTHNAME1, LOCALE_SABBREVMONTHNAME1})
            for (LCTYPE month = 0; month < 12; ++month) {
                char name[32] = "";
                GetLocaleInfoA(german, first + month, name, sizeof name);
                found.push_back(upper(name) + " ");
            }
        return found;
    }();
    std::string text = upper(date) + ' ';
    for (size_t i = 0; i < names.size(); ++i)
        if (const size_t place = text.find(names[i]); place != std::string::npos)
            text.replace(place, names[i].size(), std::to_string(i % 12 + 1) + (place == 0 ? '/' : '.'));
    return trimmed(text);
}

// What stands for a date among others, with all its parts: "2005", "1/2005" and, in the year 0, "31.1." and "1/"
static std::string with_missing_parts(std::string numbers, bool is_end)
{
    static const std::regex day_and_month("[0-9]{1,2}\\. ?(0?[1-9]|1[0-2])\\.?");
    if (std::regex_match(numbers, day_and_month))
        return numbers + (numbers.ends_with('.') ? "0000" : ".0000");
    if (numbers.ends_with('/'))
        numbers += "0000";
    std::ranges::replace(numbers, '/', '.');
    if (numbers.size() == 4 && !std::ranges::count(numbers, '.'))
        numbers = (is_end ? "12." : "1.") + numbers;
    if (std::ranges::count(numbers, '.') == 1)
        numbers = (is_end ? "31." : "1.") + numbers;
    return numbers;
}

std::optional<int> ColumnValues::date(const std::string& text, bool is_end) const
{
    if (has_only_times_)
        return std::nullopt;
    std::string numbers = with_month_number(trimmed(text));
    if (has_dates_)
        numbers = with_missing_parts(std::move(numbers), is_end);
    int day = 0, month = 0, year = 0, length = 0;
    const int read = sscanf(numbers.c_str(), "%2d.%2d.%4d%n", &day, &month, &year, &length);
    const size_t year_digits = numbers.size() - 1 - numbers.find_last_not_of("0123456789");  // chapters have one
    const bool is_date = read == 3 && length == static_cast<int>(numbers.size()) && day >= 1 && day <= 31 &&
                         month >= 1 && month <= 12 && (year_digits == 2 || year_digits == 4);
    if (const auto told = dates_.find(text); told != dates_.end() && (!is_date || year < 100))
        return told->second > 0 ? std::optional(told->second) : std::nullopt;
    if (year_digits == 2)
        year = year_of_two_digits(year);
    return is_date ? std::optional(year * 10000 + month * 100 + day) : std::nullopt;
}

// "1.050", also with a sign, decimals or a unit
static bool has_grouped_digits(const std::string& text)
{
    static const std::regex grouped("[-+]?[1-9][0-9]{0,2}(\\.[0-9]{3})+(,[0-9]*)?[ €%]*");
    return std::regex_match(text, grouped);
}

// "31.12.2027", or "06/2027" as days of expiry are often given. Others may be numbers, times or chapters.
static bool is_surely_date(const std::string& text)
{
    static const std::regex date("([0-9]{1,2}\\.[0-9]{1,2}\\.|(0?[1-9]|1[0-2])/)[0-9]{4}");
    return std::regex_match(text, date);
}

ColumnValues::ColumnValues(const std::vector<std::string>& texts, std::map<std::string, int> dates)
    : dates_(std::move(dates)),
      has_only_times_(!dates_.empty() &&
                      std::ranges::all_of(dates_, [](const auto& date) { return date.second == 0; })),
      has_dates_(std::ranges::any_of(dates_, [](const auto& date) { return date.second > 0; }) ||
                 std::ranges::any_of(texts, is_surely_date))
{
    static const std::regex number("[1-9][0-9]*");  // beside 57 also 1250 is one, not a year
    has_dates_ = has_dates_ && std::ranges::none_of(texts, [&](const std::string& text) {
                     return std::regex_match(text, number) && !date(text);
                 });
    has_dates_ = has_dates_ || std::ranges::all_of(texts, [&](const std::string& text) {  // years of two digits
                     return text.empty() || date(text);
                 });
    bool may_group = true, is_certain = false;
    for (const std::string& text : texts) {
        const std::string number = text.substr(0, text.find_first_not_of("+-.,0123456789 €%"));  // of "950 kg"
        const auto dots = std::ranges::count(number, '.');
        may_group &= dots == 0 || has_grouped_digits(number);
        is_certain |= !number.empty() && (dots != 1 || number.ends_with(" €") || number.find(',') != std::string::npos);
    }
    dots_group_digits_ = may_group && is_certain;
}

std::optional<double> ColumnValues::value(const std::string& text) const
{
    const auto day = date(text);
    return day ? std::optional<double>(day) : number(text);
}

std::optional<double> ColumnValues::number(std::string text) const
{
    text = trimmed(text);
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
