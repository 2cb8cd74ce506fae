#include "print_jobs/found_again.h"

#include <zlib.h>

#include <algorithm>
#include <compare>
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

static std::pair<std::vector<Texts>, std::vector<Texts>> in_common_columns(const TableFingerprint& then,
                                                                           const TableFingerprint& now)
{
    const auto add_column = [](std::vector<Texts>& records, const TableFingerprint& table, size_t column) {
        for (size_t i = 0; i < records.size(); ++i)
            records[i].push_back(table.records[i][column]);
    };
    std::vector<Texts> before(then.records.size()), after(now.records.size());
    for (size_t column = 0; column < then.fields.size(); ++column)
        if (const auto same = std::ranges::find(now.fields, then.fields[column]); same != now.fields.end()) {
            add_column(before, then, column);
            add_column(after, now, same - now.fields.begin());
        }
    return {std::move(before), std::move(after)};
}

std::vector<FoundAgain> prt_find_again(const TableFingerprint& then, const TableFingerprint& now)
{
    const auto [before, after] = in_common_columns(then, now);
    const int count = static_cast<int>(before.size()), last = static_cast<int>(after.size());
    std::vector<FoundAgain> found(count);
    std::vector<bool> is_taken(last + 1);
    const auto take = [&](int i, int record, bool is_changed) {
        found[i] = {record, is_changed};
        is_taken[record] = true;
    };
    // Who has not changed
    std::multimap<Texts, int> left;
    for (const Texts& texts : after)
        left.emplace(texts, static_cast<int>(left.size()) + 1);
    for (int i = 0; i < count; ++i)
        if (const auto same = left.extract(before[i]))
            take(i, same.mapped(), false);

    // Of the others, those who have most in common
    std::map<std::pair<size_t, uint32_t>, std::vector<int>> having;  // a text in a column
    for (const auto& [texts, record] : left)
        for (size_t column = 0; column < texts.size(); ++column)
            having[{column, texts[column]}].push_back(record);
    struct Alike {
        int not_common;         // columns
        bool stands_elsewhere;  // not beside the same one
        int i, record;
        auto operator<=>(const Alike&) const = default;
    };
    std::set<Alike> alike;  // the most alike first
    const auto look_for = [&](int i) {
        const Texts& texts = before[i];
        std::vector<std::span<const int>> sharing;  // a text with it, the rarest first
        for (size_t column = 0; column < texts.size(); ++column)
            if (texts[column] != 0)
                sharing.push_back(having[{column, texts[column]}]);
        std::ranges::sort(sharing, {}, &std::span<const int>::size);
        const int told = static_cast<int>(sharing.size()), empty = static_cast<int>(texts.size()) - told;

        const int behind_same = i == 0 ? 1 : found[i - 1].record + 1;
        const int before_same = i + 1 == count ? last : found[i + 1].record - 1;
        Alike best = {empty + (told + 1) / 2, true, i, 0};  // who is not more alike than that is another one
        const auto compare = [&](int record) {
            if (record < 1 || record > last || is_taken[record])
                return;
            int not_common = empty;
            for (size_t column = 0; column < texts.size(); ++column)
                not_common += texts[column] != 0 && texts[column] != after[record - 1][column];
            best = std::min(best, {not_common, record != behind_same && record != before_same, i, record});
        };
        compare(behind_same);
        compare(before_same);
        // Nobody else has any of the rarer texts, so most need no look.
        for (int rarer = 0; rarer < told && Alike{empty + rarer, true, i, 0} < best; ++rarer)
            std::ranges::for_each(sharing[rarer], compare);
        if (best.record > 0)
            alike.insert(best);
    };
    for (int i = 0; i < count; ++i)
        if (found[i].record < 0)
            look_for(i);
    while (!alike.empty()) {
        const Alike best = alike.extract(alike.begin()).value();
        if (is_taken[best.record])
            look_for(best.i);
        else
            take(best.i, best.record, true);
    }
    return found;
}
