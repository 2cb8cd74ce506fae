#include "print_jobs/found_again.h"

#include <zlib.h>

#include <algorithm>
#include <iterator>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "database/convert_table.h"

using Texts = std::vector<uint32_t>;  // of a record
using Columns = std::vector<size_t>;

static uint32_t number_of(const std::string& text)
{
    return crc32(0, reinterpret_cast<const Bytef*>(text.data()), static_cast<uInt>(text.size()));
}

TableFingerprint prt_take_fingerprint(const TableRows& table)
{
    TableFingerprint taken = {dbs_dbase_names(table.fields)};
    for (const std::vector<std::string>& record : table.records)
        std::ranges::transform(record, std::back_inserter(taken.records.emplace_back()), number_of);
    return taken;
}

namespace {
struct Search {
    const std::vector<Texts>& before;
    std::vector<Texts> after;  // in the columns of before; one that is missing now is empty
    std::vector<FoundAgain> found = std::vector<FoundAgain>(before.size());
    std::vector<bool> is_taken = std::vector<bool>(after.size());
};
}  // namespace

// One number for what a record has in these columns
static uint64_t key_of(const Texts& record, const Columns& columns)
{
    uint64_t key = 0;
    for (const size_t column : columns) {
        key = (key ^ record[column]) * 0x9E3779B97F4A7C15;
        key ^= key >> 32;
    }
    return key;
}

// A first name alone may tell everybody apart in a short list, and yet belong to somebody new.
static bool have_enough_in_common(const Texts& before, const Texts& now)
{
    size_t common = 0;
    for (size_t column = 0; column < before.size(); ++column)
        common += before[column] != 0 && before[column] == now[column];
    return common >= std::min<size_t>(2, before.size() - 1);
}

// Those left who have the same in these columns. Who is listed twice may stand for his twin.
static void take_same(Search& search, const Columns& columns)
{
    const bool is_changed = columns.size() < search.before.front().size();
    std::unordered_map<uint64_t, std::pair<std::vector<int>, std::vector<int>>> having;  // before and now
    for (int i = 0; i < std::ssize(search.before); ++i)
        having[key_of(search.before[i], columns)].first.push_back(i);
    for (int i = 0; i < std::ssize(search.after); ++i)
        if (const auto group = having.find(key_of(search.after[i], columns)); group != having.end())
            group->second.second.push_back(i);
    for (auto& [key, records] : having) {
        auto& [before, now] = records;
        const auto is_twin = [&](int i) { return search.before[i] == search.before[before[0]]; };
        const bool is_sure = before.size() == now.size() && std::ranges::all_of(before, is_twin) &&
                             have_enough_in_common(search.before[before[0]], search.after[now[0]]);
        if (is_changed && !is_sure)
            continue;
        std::erase_if(before, [&](int i) { return search.found[i].record > 0; });
        std::erase_if(now, [&](int i) { return search.is_taken[i]; });
        for (size_t i = 0; i < std::min(before.size(), now.size()); ++i) {
            search.found[before[i]] = {now[i] + 1, is_changed};
            search.is_taken[now[i]] = true;
        }
    }
}

// Then it tells where a record stands, not who it is.
static bool counts_rows(const std::vector<Texts>& records, size_t column)
{
    for (size_t i = 0; i < records.size(); ++i)
        if (records[i][column] != number_of(std::to_string(i + 1)))
            return false;
    return true;
}

static int count_different(const std::vector<Texts>& records, const Columns& columns)
{
    std::unordered_set<uint64_t> keys;
    for (const Texts& record : records)
        keys.insert(key_of(record, columns));
    return static_cast<int>(keys.size());
}

std::vector<FoundAgain> prt_find_again(const TableFingerprint& then, const TableFingerprint& now)
{
    if (then.records.empty())
        return {};
    Search search = {then.records, std::vector<Texts>(now.records.size(), Texts(then.fields.size()))};
    Columns all, telling;
    for (size_t column = 0; column < then.fields.size(); ++column) {
        all.push_back(column);
        const auto same = std::ranges::find(now.fields, then.fields[column]);
        if (same == now.fields.end())
            continue;
        for (size_t i = 0; i < now.records.size(); ++i)
            search.after[i][column] = now.records[i][same - now.fields.begin()];
        if (!counts_rows(search.before, column) && !counts_rows(search.after, column))
            telling.push_back(column);
    }
    take_same(search, all);
    if (telling.empty())
        return search.found;
    take_same(search, telling);
    const int different = count_different(search.before, all);
    for (size_t i = telling.size(); i-- > 0 && telling.size() > 1;) {  // from behind: what comes first names them
        Columns others = telling;
        others.erase(others.begin() + static_cast<ptrdiff_t>(i));
        if (10 * count_different(search.before, others) >= 9 * different)  // hardly anybody shares them
            take_same(search, telling = std::move(others));
    }
    return search.found;
}
