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

static bool is_in_range(const std::string& text, const ColumnValues& column, const RecordSearch& search)
{
    const auto from = column.value(search.from), to = column.value(search.to, true);
    auto value = column.value(text);
    if (!value && from && to)  // both ends are numbers: 1 is also 00001
        value = column.value(text.substr(std::min(text.find_first_not_of('0'), text.size())));
    if (value && from && to)
        return *value >= *from && *value <= *to;
    // As the list is sorted: Özdemir stands between Otto and Paul, not behind all others.
    const auto is_before = [&](const std::string& text, const std::string& other) {
        const std::string a = dbs_text_in_order(text), b = dbs_text_in_order(other);
        return search.match_case ? a < b : compare_ignoring_case(a, b) < 0;
    };
    return !is_before(text, search.from) && !is_before(search.to, text);
}

std::vector<int> dbs_find_records(const TableRows& table, const RecordSearch& search, const std::vector<int>& among)
{
    const auto compared = [&](const std::string& text) { return search.match_case ? text : upper(text); };
    const std::string text = compared(search.text);
    const int fields = static_cast<int>(table.fields.size());
    std::optional<ColumnValues> range_column;
    if (search.range_field >= 0 && search.range_field < fields)
        range_column = dbs_column_values(table, search.range_field);

    std::vector<int> found;
    for (const int record : among) {
        const std::vector<std::string>& values = table.records.at(record - 1);
        if (search.field >= 0 && search.field < fields && !compared(values[search.field]).starts_with(text))
            continue;
        if (range_column && !is_in_range(values[search.range_field], *range_column, search))
            continue;
        found.push_back(record);
    }
    return found;
}
