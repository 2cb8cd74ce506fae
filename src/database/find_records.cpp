#include "database/find_records.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <optional>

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

// A number and what follows it, as in 57, 57a and 112
using LongNumber = std::pair<double, std::string>;

static std::optional<LongNumber> long_number(const std::string& text, const ColumnValues& column)
{
    if (const auto number = column.number(text))
        return LongNumber(*number, "");
    const size_t end = std::min(text.find_first_not_of("0123456789.,", text.starts_with('-')), text.size());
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

class RecordRange {
public:
    RecordRange(ColumnValues column, const RecordSearch& search) : column_(std::move(column)), search_(search)
    {
        const auto first_day = column_.date(search.from), last_day = column_.date(search.to, true);
        first_ = first_day ? LongNumber(*first_day, "") : long_number(search.from, column_);
        last_ = last_day ? LongNumber(*last_day, "") : long_number(search.to, column_);
        has_dates_ = first_day || last_day;  // the other end may be 0 or a very large number
    }

    std::optional<bool> has(const std::string& value) const  // nothing: nobody can tell
    {
        const std::string text = trimmed(value);
        if (text.find_first_not_of("-/ ") == std::string::npos)
            return false;
        if (first_ && last_) {
            const auto day = column_.date(value);
            if (day.has_value() != has_dates_ || (!day && !is_digit(text[text[0] == '-' || text[0] == '+'])))
                return std::nullopt;
            if (const auto number = day ? LongNumber(*day, "") : long_number(without_zeros_in_front(text), column_))
                return !is_before(*number, *first_) && !is_before(*last_, *number);
        }
        return !is_before(text, search_.from) && !is_before(search_.to, text);
    }

private:
    // As the list is sorted: Özdemir stands between Otto and Paul, not behind all others.
    bool is_before(const std::string& text, const std::string& other) const
    {
        const std::string a = dbs_text_in_order(text), b = dbs_text_in_order(other);
        return search_.match_case ? a < b : compare_ignoring_case(a, b) < 0;
    }
    bool is_before(const LongNumber& number, const LongNumber& other) const
    {
        return number.first < other.first || (number.first == other.first && is_before(number.second, other.second));
    }

    ColumnValues column_;
    const RecordSearch& search_;
    std::optional<LongNumber> first_, last_;
    bool has_dates_;
};

static std::vector<int> find(const TableRows& table, const RecordSearch& search, const std::vector<int>& among,
                             std::optional<bool> in_range)
{
    const int fields = static_cast<int>(table.fields.size());
    const auto compared = [&](const std::string& text) { return search.match_case ? text : upper(text); };
    const std::string text = compared(search.text);
    const bool has_text = search.field >= 0 && search.field < fields;
    std::optional<ColumnValues> days;  // 1.5.27 is also 01.05.2027
    if (has_text && ColumnValues({}).date(search.text))
        days = dbs_column_values(table, search.field);
    std::optional<RecordRange> range;
    if (search.range_field >= 0 && search.range_field < fields)
        range.emplace(dbs_column_values(table, search.range_field), search);

    std::vector<int> found;
    for (const int record : among) {
        const std::vector<std::string>& values = table.records.at(record - 1);
        if (has_text && !compared(values[search.field]).starts_with(text) &&
            !(days && days->date(values[search.field]) == days->date(search.text)))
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
