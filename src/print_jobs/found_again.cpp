#include "print_jobs/found_again.h"

#include <zlib.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <utility>

#include "database/convert_table.h"

using Texts = std::vector<uint32_t>;  // of a record
using Columns = std::vector<bool>;    // true = it counts

TableFingerprint prt_take_fingerprint(const TableRows& table)
{
    TableFingerprint taken = {dbs_dbase_names(table.fields)};
    for (const std::vector<std::string>& record : table.records) {
        Texts& texts = taken.records.emplace_back();
        for (const std::string& text : record)
            texts.push_back(crc32(0, reinterpret_cast<const Bytef*>(text.data()), static_cast<uInt>(text.size())));
    }
    return taken;
}

namespace {
struct Search {
    std::vector<Texts> before, after;  // in the columns of before; one that is missing now is empty
    std::vector<FoundAgain> found = std::vector<FoundAgain>(before.size());
    std::vector<bool> is_taken = std::vector<bool>(after.size());
};
using Pairs = std::vector<std::pair<int, int>>;  // a record before and where it is now, both from 0
}  // namespace

static void take(Search& search, const Pairs& pairs, bool is_changed)
{
    for (const auto& [i, now] : pairs) {
        search.found[i] = {now + 1, is_changed};
        search.is_taken[now] = true;
    }
}

static Texts in_columns(const Columns& columns, const Texts& record)
{
    Texts texts;
    for (size_t column = 0; column < columns.size(); ++column)
        if (columns[column])
            texts.push_back(record[column]);
    return texts;
}

// Those left who have the same in these columns, and nobody else has. Who is listed twice may stand for his twin.
static Pairs find_same(const Search& search, const Columns& columns)
{
    std::map<Texts, std::pair<std::vector<int>, std::vector<int>>> having;  // before and now
    std::set<Texts> left;
    for (int i = 0; i < std::ssize(search.before); ++i)
        if (search.found[i].record < 0)
            left.insert(in_columns(columns, search.before[i]));
    for (int i = 0; i < std::ssize(search.after); ++i)
        if (!search.is_taken[i])
            if (const Texts texts = in_columns(columns, search.after[i]); left.contains(texts))
                having[texts];
    if (having.empty())
        return {};  // mostly, and the rest takes long
    for (int i = 0; i < std::ssize(search.before); ++i)
        if (const auto group = having.find(in_columns(columns, search.before[i])); group != having.end())
            group->second.first.push_back(i);
    for (int i = 0; i < std::ssize(search.after); ++i)
        if (const auto group = having.find(in_columns(columns, search.after[i])); group != having.end())
            group->second.second.push_back(i);

    Pairs same;
    for (const auto& [texts, records] : having) {
        const auto& [before, now] = records;
        const auto empty = std::ranges::count(texts, 0u), told = std::ssize(texts) - empty;
        const auto is_twin = [&](int i) { return search.before[i] == search.before[before[0]]; };
        const bool is_sure = before.size() == now.size() && std::ranges::all_of(before, is_twin) &&
                             told > (empty == 0 ? 0 : 1);  // "Frau" without a telephone is anybody
        if (is_sure || texts.size() == columns.size())
            for (size_t i = 0; i < std::min(before.size(), now.size()); ++i)
                if (search.found[before[i]].record < 0 && !search.is_taken[now[i]])
                    same.emplace_back(before[i], now[i]);
    }
    return same;
}

// Such as the date of an export
static bool is_same_for_all(const std::vector<Texts>& records, size_t column)
{
    return records.size() > 1 && std::ranges::adjacent_find(records, std::not_equal_to(), [&](const Texts& texts) {
                                     return texts[column];
                                 }) == records.end();
}

// Such as the prices of a new list, some of which others had before: without it a third of all are the same.
static bool leave_out_rewritten(Search& search, Columns& columns)
{
    Pairs most;
    Columns left;
    for (size_t column = 0; column < columns.size(); ++column) {
        Columns others = columns;
        others[column] = false;
        if (Pairs same = find_same(search, others); same.size() > most.size()) {
            most = std::move(same);
            left = std::move(others);
        }
    }
    if (most.empty() || 3 * most.size() < search.before.size())
        return false;
    take(search, most, true);
    columns = std::move(left);
    return true;
}

// Whether hardly anybody has the same in both columns as somebody else, such as name and first name
static bool are_telling(const std::vector<Texts>& records, size_t one, size_t other)
{
    std::vector<std::pair<uint32_t, uint32_t>> texts;
    for (const Texts& record : records)
        if (record[one] != 0 || record[other] != 0)
            texts.emplace_back(record[one], record[other]);
    const auto count = std::ssize(texts);
    std::ranges::sort(texts);
    return 10 * std::ssize(std::ranges::unique(texts)) <= count;
}

// Who has moved has another street, town and telephone: two fifths of what was told of him are enough.
static bool has_enough(const Texts& now, const Texts& before, const Columns& columns)
{
    int told = 0, common = 0;
    for (size_t column = 0; column < columns.size(); ++column)
        if (columns[column] && before[column] != 0) {
            ++told;
            common += now[column] == before[column];
        }
    return 5 * common >= 2 * told;
}

static void take_changed(Search& search, const Columns& columns)
{
    const auto take_by = [&](size_t one, size_t other) {
        Columns both(columns.size());
        both[one] = both[other] = true;
        Pairs same = find_same(search, both);
        std::erase_if(same, [&](const auto& pair) {
            return !has_enough(search.after[pair.second], search.before[pair.first], columns);
        });
        if (!same.empty() && are_telling(search.before, one, other))
            take(search, same, true);
    };
    for (size_t one = 0; one < columns.size(); ++one)
        for (size_t other = 0; other < one; ++other)
            if (columns[one] && columns[other])
                take_by(one, other);
    // An article and its price have nothing else in common with what they were. What comes first names them.
    for (size_t column = 0; column < columns.size(); ++column)
        if (columns[column] && are_telling(search.before, column, column))
            return take_by(column, column);
}

std::vector<FoundAgain> prt_find_again(const TableFingerprint& then, const TableFingerprint& now)
{
    Search search = {then.records, std::vector<Texts>(now.records.size(), Texts(then.fields.size()))};
    Columns columns(then.fields.size());
    for (size_t column = 0; column < columns.size(); ++column)
        if (const auto same = std::ranges::find(now.fields, then.fields[column]); same != now.fields.end()) {
            for (size_t i = 0; i < now.records.size(); ++i)
                search.after[i][column] = now.records[i][same - now.fields.begin()];
            columns[column] = !is_same_for_all(search.before, column) || !is_same_for_all(search.after, column);
        }
    take(search, find_same(search, Columns(columns.size(), true)), false);
    take(search, find_same(search, columns), false);
    while (leave_out_rewritten(search, columns)) {
    }
    take_changed(search, columns);
    return search.found;
}
