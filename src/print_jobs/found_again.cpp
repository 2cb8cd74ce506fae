#include "print_jobs/found_again.h"

#include <zlib.h>

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <optional>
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

namespace {
struct Search {
    std::vector<Texts> before, after;  // in the columns that both have and that do not say the same of all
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

static int count_told(const Texts& texts) { return static_cast<int>(texts.size() - std::ranges::count(texts, 0u)); }

// A record that has at least so many texts of the one before
static std::optional<int> find_alike(const Search& search, int i, int least)
{
    const Texts& texts = search.before[i];
    const int count = static_cast<int>(search.before.size()), last = static_cast<int>(search.after.size());
    const int behind_same = i == 0 ? 1 : search.found[i - 1].record + 1;
    const int before_same = i + 1 == count ? last : search.found[i + 1].record - 1;
    const auto alike = [&](int record) {
        if (record < 1 || record > last || search.is_taken[record])
            return -1;
        int common = 0;
        for (size_t column = 0; column < texts.size(); ++column)
            common += texts[column] != 0 && texts[column] == search.after[record - 1][column];
        return common;
    };
    const int beside = alike(behind_same) < alike(before_same) ? before_same : behind_same;
    const int needed = behind_same == before_same ? least : std::max(least, 1);  // a sole text may have been corrected
    if (alike(beside) >= needed)
        return beside;
    if (2 * least <= count_told(texts))
        return std::nullopt;

    std::vector<std::span<const int>> sharing;  // one of its texts, the rarest first
    for (size_t column = 0; column < texts.size(); ++column)
        if (texts[column] != 0)
            if (const auto records = search.having.find({column, texts[column]}); records != search.having.end())
                sharing.push_back(records->second);
    std::ranges::sort(sharing, {}, &std::span<const int>::size);
    // Who has none of the rarer ones has too few of the others.
    for (int rarer = 0; rarer + least <= std::ssize(sharing); ++rarer)
        for (const int record : sharing[rarer])
            if (alike(record) >= least)
                return record;
    return std::nullopt;
}

std::vector<FoundAgain> prt_find_again(const TableFingerprint& then, const TableFingerprint& now)
{
    std::vector<std::string> common;
    std::ranges::copy_if(then.fields, std::back_inserter(common), [&](const std::string& field) {
        return std::ranges::count(now.fields, field) > 0 &&
               (tells_them_apart(column_of(then, field)) || tells_them_apart(column_of(now, field)));
    });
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
    for (int least = static_cast<int>(common.size()); least >= 0; --least)  // the most alike first
        for (int i = 0; i < count; ++i)
            if (search.found[i].record < 0 && 2 * (least + 1) > count_told(search.before[i]))
                if (const auto alike = find_alike(search, i, least))
                    search.take(i, *alike, true);
    return search.found;
}
