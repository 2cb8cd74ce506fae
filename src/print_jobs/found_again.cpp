#include "print_jobs/found_again.h"

#include <algorithm>
#include <functional>
#include <map>
#include <utility>

#include "database/convert_table.h"

using Texts = std::vector<int>;  // of a record, each as a number, for many are compared; 0 = empty

// As far as both tables have their columns, which may have been converted since
static std::pair<std::vector<Texts>, std::vector<Texts>> in_common_columns(const TableRows& then, const TableRows& now)
{
    std::map<std::string, int> numbers = {{"", 0}};
    const auto add_column = [&](std::vector<Texts>& records, const TableRows& table, size_t column) {
        for (size_t i = 0; i < records.size(); ++i)
            records[i].push_back(
                numbers.try_emplace(table.records[i][column], static_cast<int>(numbers.size())).first->second);
    };
    const std::vector<std::string> names = dbs_dbase_names(then.fields), names_now = dbs_dbase_names(now.fields);
    std::vector<Texts> before(then.records.size()), after(now.records.size());
    for (size_t column = 0; column < names.size(); ++column)
        if (const auto same = std::ranges::find(names_now, names[column]); same != names_now.end()) {
            add_column(before, then, column);
            add_column(after, now, same - names_now.begin());
        }
    return {std::move(before), std::move(after)};
}

std::vector<FoundAgain> prt_find_again(const TableRows& then, const TableRows& now)
{
    const auto [before, after] = in_common_columns(then, now);
    const int count = static_cast<int>(before.size()), last = static_cast<int>(after.size());
    std::vector<FoundAgain> found(count);
    // Who has not changed
    std::multimap<Texts, int> left;
    for (const Texts& texts : after)
        left.emplace(texts, static_cast<int>(left.size()) + 1);
    for (int i = 0; i < count; ++i)
        if (const auto same = left.extract(before[i]))
            found[i].record = same.mapped();

    // Of the others, those who have most in common
    struct Alike {
        std::pair<int, bool> common;  // texts, and whether it stands beside the same one
        int i, record;
    };
    std::vector<Alike> alike;
    for (int i = 0; i < count; ++i) {
        if (found[i].record > 0)
            continue;
        const int behind_same = i == 0 ? 1 : found[i - 1].record + 1;
        const int before_same = i + 1 == count ? last : found[i + 1].record - 1;
        const auto told = std::ssize(before[i]) - std::ranges::count(before[i], 0);
        for (const auto& [texts, record] : left) {
            int common = 0;
            for (size_t column = 0; column < texts.size(); ++column)
                common += texts[column] != 0 && texts[column] == before[i][column];
            const bool stands_there = record == behind_same || record == before_same;
            if (2 * (common + stands_there) > told)
                alike.push_back({{common, stands_there}, i, record});
        }
    }
    std::ranges::stable_sort(alike, std::greater(), &Alike::common);
    std::vector<bool> is_taken(last + 1);
    for (const auto& [common, i, record] : alike)
        if (found[i].record < 0 && !is_taken[record]) {
            found[i] = {record, true};
            is_taken[record] = true;
        }
    return found;
}
