#include "print_jobs/found_again.h"

#include <zlib.h>

#include <algorithm>
#include <compare>
#include <iterator>
#include <map>
#include <set>
#include <span>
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

static std::vector<Texts> in_columns(const std::vector<std::string>& fields, const TableFingerprint& table)
{
    std::vector<Texts> records(table.records.size());
    for (const std::string& field : fields) {
        const auto column = std::ranges::find(table.fields, field) - table.fields.begin();
        for (size_t i = 0; i < records.size(); ++i)
            records[i].push_back(table.records[i][column]);
    }
    return records;
}

namespace {
struct Alike {              // the most alike come first
    int not_common;         // columns
    bool stands_elsewhere;  // not beside the same one
    int i, record;          // before and after; 0: nobody
    auto operator<=>(const Alike&) const = default;
};

struct Search {
    std::vector<Texts> before, after;  // in the columns that both have
    std::vector<FoundAgain> found = std::vector<FoundAgain>(before.size());
    std::vector<bool> is_taken = std::vector<bool>(after.size() + 1);
    std::map<std::pair<size_t, uint32_t>, std::vector<int>> having = {};  // a text in a column, of those left

    void take(int i, int record, bool is_changed)
    {
        found[i] = {record, is_changed};
        is_taken[record] = true;
    }
};
}  // namespace

static Alike most_alike(Search& search, int i)
{
    const Texts& texts = search.before[i];
    std::vector<std::span<const int>> sharing;  // one of its texts, the rarest first
    for (size_t column = 0; column < texts.size(); ++column)
        if (texts[column] != 0)
            sharing.push_back(search.having[{column, texts[column]}]);
    std::ranges::sort(sharing, {}, &std::span<const int>::size);

    const int columns = static_cast<int>(texts.size()), told = static_cast<int>(sharing.size());
    const int count = static_cast<int>(search.before.size()), last = static_cast<int>(search.after.size());
    const int behind_same = i == 0 ? 1 : search.found[i - 1].record + 1;
    const int before_same = i + 1 == count ? last : search.found[i + 1].record - 1;
    Alike best = {columns - told / 2, true, i, 0};  // who is not more alike than that is another one
    const auto compare = [&](int record) {
        if (record < 1 || record > last || search.is_taken[record])
            return;
        int not_common = 0;
        for (int column = 0; column < columns; ++column)
            not_common += texts[column] == 0 || texts[column] != search.after[record - 1][column];
        best = std::min(best, {not_common, record != behind_same && record != before_same, i, record});
    };
    compare(behind_same);
    compare(before_same);
    // Who has none of the rarer texts differs in at least so many columns.
    for (int rarer = 0; columns - told + rarer < best.not_common; ++rarer)
        std::ranges::for_each(sharing[rarer], compare);
    return best;
}

std::vector<FoundAgain> prt_find_again(const TableFingerprint& then, const TableFingerprint& now)
{
    std::vector<std::string> common;
    std::ranges::copy_if(then.fields, std::back_inserter(common),
                         [&](const std::string& field) { return std::ranges::count(now.fields, field) > 0; });
    Search search = {in_columns(common, then), in_columns(common, now)};
    const int count = static_cast<int>(search.before.size());

    std::multimap<Texts, int> left;
    for (const Texts& texts : search.after)
        left.emplace(texts, static_cast<int>(left.size()) + 1);
    for (int i = 0; i < count; ++i)
        if (const auto same = left.extract(search.before[i]))
            search.take(i, same.mapped(), false);

    for (const auto& [texts, record] : left)
        for (size_t column = 0; column < texts.size(); ++column)
            search.having[{column, texts[column]}].push_back(record);
    std::set<Alike> alike;
    const auto look_for = [&](int i) {
        if (const Alike best = most_alike(search, i); best.record > 0)
            alike.insert(best);
    };
    for (int i = 0; i < count; ++i)
        if (search.found[i].record < 0)
            look_for(i);
    while (!alike.empty()) {
        const Alike best = alike.extract(alike.begin()).value();
        if (search.is_taken[best.record])
            look_for(best.i);
        else
            search.take(best.i, best.record, true);
    }
    return search.found;
}
