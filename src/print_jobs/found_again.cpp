#include "print_jobs/found_again.h"

#include <zlib.h>

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <tuple>
#include <utility>

#include "database/convert_table.h"

using Texts = std::vector<uint32_t>;  // of a record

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

static Texts column_of(const TableFingerprint& table, const std::string& field)
{
    Texts texts;
    const auto column = std::ranges::find(table.fields, field) - table.fields.begin();
    for (const Texts& record : table.records)
        texts.push_back(record[column]);
    return texts;
}

static std::vector<Texts> in_columns(const std::vector<std::string>& fields, const TableFingerprint& table)
{
    std::vector<Texts> records(table.records.size());
    for (const std::string& field : fields) {
        const Texts texts = column_of(table, field);
        for (size_t i = 0; i < records.size(); ++i)
            records[i].push_back(texts[i]);
    }
    return records;
}

// Such as the date of an export, which is the same in all records
static bool tells_them_apart(const Texts& column)
{
    return std::ranges::adjacent_find(column, std::not_equal_to()) != column.end();
}

using Columns = std::vector<bool>;

// What a record has in these alone
static Texts only_in(const Columns& columns, Texts texts)
{
    for (size_t column = 0; column < texts.size(); ++column)
        if (!columns[column])
            texts[column] = 0;
    return texts;
}

namespace {
struct Search {
    std::vector<Texts> before, after;  // in the columns that both have and that do not say the same of all
    std::vector<FoundAgain> found = std::vector<FoundAgain>(before.size());
    std::vector<bool> is_taken = std::vector<bool>(after.size() + 1);
    std::map<Columns, bool> telling = {};  // see are_telling

    void take(int i, int record, bool is_changed)
    {
        found[i] = {record, is_changed};
        is_taken[record] = true;
    }
};
}  // namespace

static int count_told(const Texts& texts) { return static_cast<int>(texts.size() - std::ranges::count(texts, 0u)); }

// Whether hardly anybody has the same in all of these columns as somebody else. All of one course share its title, time
// and room, and some of them the town as well.
static bool are_telling(Search& search, const Columns& columns)
{
    const auto [known, is_new] = search.telling.try_emplace(columns);
    if (is_new) {
        std::vector<uint32_t> sums;
        for (const Texts& texts : search.before)
            if (const Texts only = only_in(columns, texts); count_told(only) > 0)
                sums.push_back(crc32(0, reinterpret_cast<const Bytef*>(only.data()),
                                     static_cast<uInt>(only.size() * sizeof only[0])));
        const auto count = std::ssize(sums);
        std::ranges::sort(sums);
        known->second = 10 * std::ssize(std::ranges::unique(sums)) < count;
    }
    return known->second;
}

// How many texts a record still has of the one before; 0 when strangers have as much in common
static int count_common(Search& search, int i, int record)
{
    const Texts &then = search.before[i], &now = search.after[record - 1];
    Columns common(then.size());
    for (size_t column = 0; column < then.size(); ++column)
        common[column] = then[column] != 0 && then[column] == now[column];
    const int count = static_cast<int>(std::ranges::count(common, true));
    return 5 * count >= 2 * count_told(then) && are_telling(search, common) ? count : 0;
}

// The records before, of those left, and where those are that have the same in these columns
static std::vector<std::pair<int, int>> find_same(const Search& search, const Columns& columns)
{
    std::multimap<Texts, int> left;
    for (int record = 1; record <= std::ssize(search.after); ++record)
        if (!search.is_taken[record])
            left.emplace(only_in(columns, search.after[record - 1]), record);
    std::vector<std::pair<int, int>> same;
    for (int i = 0; i < std::ssize(search.before); ++i)
        if (search.found[i].record < 0)
            if (const auto record = left.extract(only_in(columns, search.before[i])))
                same.emplace_back(i, record.mapped());
    return same;
}

// One column has changed, such as the price in a new price list: the one without which most are the same.
static std::vector<std::pair<int, int>> find_same_but_for_one(Search& search)
{
    std::vector<std::pair<int, int>> most;
    for (size_t column = 0; column < search.before.front().size(); ++column) {
        Columns others(search.before.front().size(), true);
        others[column] = false;
        auto same = find_same(search, others);
        std::erase_if(same, [&](const auto& pair) { return count_common(search, pair.first, pair.second) == 0; });
        if (same.size() > most.size())
            most = std::move(same);
    }
    return most;
}

// Several columns have changed, as when somebody has moved: those who share a text that few have, the most alike first.
static void take_alike(Search& search)
{
    constexpr size_t few = 20;
    std::map<std::pair<size_t, uint32_t>, std::vector<int>> having;  // a text in a column
    for (int record = 1; record <= std::ssize(search.after); ++record)
        for (size_t column = 0; column < search.after[record - 1].size(); ++column)
            if (!search.is_taken[record] && search.after[record - 1][column] != 0)
                having[{column, search.after[record - 1][column]}].push_back(record);

    std::vector<std::tuple<int, int, int>> alike;  // how much, the record before, where it is
    for (int i = 0; i < std::ssize(search.before); ++i)
        for (size_t column = 0; search.found[i].record < 0 && column < search.before[i].size(); ++column)
            if (const auto sharing = having.find({column, search.before[i][column]});
                sharing != having.end() && sharing->second.size() <= few)
                for (const int record : sharing->second)
                    if (const int count = count_common(search, i, record))
                        alike.emplace_back(-count, i, record);
    std::ranges::sort(alike);
    for (const auto& [count, i, record] : alike)
        if (search.found[i].record < 0 && !search.is_taken[record])
            search.take(i, record, true);
}

std::vector<FoundAgain> prt_find_again(const TableFingerprint& then, const TableFingerprint& now)
{
    const bool is_alone = then.records.size() == 1 && now.records.size() == 1;  // each column tells who it is
    std::vector<std::string> common;
    std::ranges::copy_if(then.fields, std::back_inserter(common), [&](const std::string& field) {
        return std::ranges::count(now.fields, field) > 0 &&
               (is_alone || tells_them_apart(column_of(then, field)) || tells_them_apart(column_of(now, field)));
    });
    Search search = {in_columns(common, then), in_columns(common, now)};
    if (search.before.empty())
        return {};
    for (const auto& [i, record] : find_same(search, Columns(common.size(), true)))
        search.take(i, record, false);
    for (auto same = find_same_but_for_one(search); !same.empty(); same = find_same_but_for_one(search))
        for (const auto& [i, record] : same)
            search.take(i, record, true);

    take_alike(search);
    return search.found;
}
