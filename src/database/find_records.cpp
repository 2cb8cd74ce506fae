#include "database/find_records.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <optional>

#include "support/known_digits.h"
#include "support/text.h"

std::vector<int> dbs_all_records(const TableRows& table)
{
    std::vector<int> records(table.records.size());
    std::iota(records.begin(), records.end(), 1);
    return records;
}

ColumnValues dbs_column_values(const TableRows& table, int field)
{
    std::vector<std::string> texts;
    for (const std::vector<std::string>& record : table.records)
        texts.push_back(record[field]);
    const auto dates = table.dates.find(field);
    return ColumnValues(texts, dates == table.dates.end() ? std::map<std::string, int>() : dates->second);
}

static bool has_sign(const std::string& text) { return text.starts_with('-') || text.starts_with('+'); }

// A number and what follows it, as in 57, 57a and 112. The texts tell very long ones apart, such as those of parcels.
using LongNumber = std::pair<double, std::string>;

static std::optional<LongNumber> long_number(const std::string& text, const ColumnValues& column)
{
    if (const auto number = column.number(text))
        return LongNumber(*number, std::fabs(*number) < first_inexact_number ? "" : text);
    const size_t end = std::min(text.find_first_not_of("0123456789.,", has_sign(text)), text.size());
    const auto number = column.number(text.substr(0, end));
    return number ? std::optional(LongNumber(*number, text.substr(end))) : std::nullopt;
}

static bool is_digit(char letter) { return letter >= '0' && letter <= '9'; }

static std::string without_zeros_in_front(const std::string& text)
{
    size_t zeros = 0;
    while (zeros + 1 < text.size() && text[zeros] == '0' && is_digit(text[zeros + 1]))
        ++zeros;
    return text.substr(zeros);
}

constexpr int one_year = 10000;  // as dates are counted; what is less is a day of any year

class RecordRange {
public:
    RecordRange(ColumnValues column, std::string from, std::string to, bool match_case)
        : column_(std::move(column)), from_(std::move(from)), to_(std::move(to)), match_case_(match_case)
    {
        auto first_day = column_.date(from_), last_day = column_.date(to_, true);
        has_dates_ = first_day || last_day;  // the other end may be 0 or a very large number
        is_each_year_ = has_dates_ && first_day.value_or(0) < one_year && last_day.value_or(0) < one_year;
        if (first_day && last_day && !is_each_year_) {  // one year tells the other
            if (*first_day < one_year)
                *first_day += (*last_day / one_year - (*first_day > *last_day % one_year)) * one_year;
            if (*last_day < one_year)
                *last_day += (*first_day / one_year + (*last_day < *first_day % one_year)) * one_year;
        }
        first_ = first_day ? LongNumber(*first_day, "") : long_number(from_, column_);
        last_ = last_day ? LongNumber(*last_day, "") : long_number(to_, column_);
    }

    bool is_of_days() const { return has_dates_ || column_.has_dates(); }
    bool is_backwards() const { return !is_each_year_ && ends_before_it_begins(); }

    std::optional<bool> has(const std::string& value) const  // nothing: nobody can tell
    {
        const std::string text = trimmed(value);
        if (text.find_first_not_of("-/ ") == std::string::npos)
            return false;
        if (is_of_days() && has_dates_ != (first_ && last_))  // to "31.12.206", or from 1 to 3
            return false;
        if (first_ && last_) {
            auto day = column_.date(value);
            if (day.has_value() != has_dates_ || (!day && !is_digit(text[has_sign(text)])))
                return std::nullopt;
            if (day && is_each_year_)
                *day %= one_year;
            else if (day && *day < one_year)
                return std::nullopt;
            if (const auto number = day ? LongNumber(*day, "") : long_number(without_zeros_in_front(text), column_)) {
                const bool has_begun = !is_before(*number, *first_), has_ended = is_before(*last_, *number);
                const bool is_over_new_year = is_each_year_ && ends_before_it_begins();
                return is_over_new_year ? has_begun || !has_ended : has_begun && !has_ended;
            }
        }
        return !is_before(text, from_) && !is_before(to_, text);
    }

private:
    bool ends_before_it_begins() const { return first_ && last_ ? is_before(*last_, *first_) : is_before(to_, from_); }
    // As the list is sorted: Özdemir stands between Otto and Paul, not behind all others.
    bool is_before(const std::string& text, const std::string& other) const
    {
        const std::string a = dbs_text_in_order(text), b = dbs_text_in_order(other);
        return match_case_ ? a < b : compare_ignoring_case(a, b) < 0;
    }
    bool is_before(const LongNumber& number, const LongNumber& other) const
    {
        return number.first < other.first || (number.first == other.first && is_before(number.second, other.second));
    }

    ColumnValues column_;
    std::string from_, to_;
    bool match_case_;
    std::optional<LongNumber> first_, last_;
    bool has_dates_, is_each_year_;
};

static std::optional<RecordRange> searched_range(const TableRows& table, const RecordSearch& search)
{
    if (search.range_field < 0 || search.range_field >= static_cast<int>(table.fields.size()))
        return std::nullopt;
    return RecordRange(dbs_column_values(table, search.range_field), search.from, search.to, search.match_case);
}

// 1.5.27 is also 01.05.2027, and 1.5. that day of each year.
static std::optional<RecordRange> searched_days(const TableRows& table, const RecordSearch& search)
{
    const ColumnValues column = dbs_column_values(table, search.field);
    return column.date(search.text) ? std::optional(RecordRange(column, search.text, search.text, false))
                                    : std::nullopt;
}

static std::vector<int> find(const TableRows& table, const RecordSearch& search, const std::vector<int>& among,
                             std::optional<bool> in_range)
{
    const auto compared = [&](const std::string& text) { return search.match_case ? text : upper(text); };
    const std::string text = compared(search.text);
    const bool has_text = search.field >= 0 && search.field < static_cast<int>(table.fields.size());
    const auto days = has_text ? searched_days(table, search) : std::nullopt;
    const auto range = searched_range(table, search);

    std::vector<int> found;
    for (const int record : among) {
        const std::vector<std::string>& values = table.records.at(record - 1);
        if (has_text && !compared(values[search.field]).starts_with(text) &&
            !(days && days->has(values[search.field]) == true))
            continue;
        if ((range ? range->has(values[search.range_field]) : true) == in_range)
            found.push_back(record);
    }
    return found;
}

std::vector<int> dbs_find_records(const TableRows& table, const RecordSearch& search, const std::vector<int>& among)
{
    return find(table, search, among, true);
}

std::vector<int> dbs_doubtful_records(const TableRows& table, const RecordSearch& search, const std::vector<int>& among)
{
    return find(table, search, among, std::nullopt);
}

bool dbs_range_is_of_days(const TableRows& table, const RecordSearch& search)
{
    const auto range = searched_range(table, search);
    return range && range->is_of_days();
}

bool dbs_range_is_backwards(const TableRows& table, const RecordSearch& search)
{
    const auto range = searched_range(table, search);
    return range && range->is_backwards();
}
