#include "print_jobs/found_again.h"

#include <algorithm>
#include <cmath>
#include <compare>
#include <iterator>
#include <map>
#include <optional>
#include <ranges>
#include <set>
#include <utility>

static std::string whole_text(const std::string& text) { return text; }
static std::string place_of(const std::string& text) { return text.substr(0, text.find('\t')); }
static std::string texts_of(const std::string& text) { return text.substr(place_of(text).size()); }

using Cell = std::pair<int, std::string>;  // with its column

static std::vector<Cell> cells_of(const std::string& text)
{
    std::vector<Cell> cells;
    int column = 0;
    for (size_t start = text.find('\t'); start != std::string::npos; ++column) {
        const size_t end = text.find('\t', start + 1);
        if (const std::string cell = text.substr(start, end - start); cell != "\t")
            cells.emplace_back(column, cell);
        start = end;
    }
    return cells;
}

// Columns may have come, gone or changed places since: each is where most of its texts are now.
static std::vector<std::string> in_present_columns(const std::vector<std::string>& told,
                                                   const std::vector<std::string>& now)
{
    std::set<Cell> present;
    for (const std::string& text : now)
        for (Cell& cell : cells_of(text))
            present.insert(std::move(cell));
    const int end = present.empty() ? 0 : present.rbegin()->first + 1;
    std::map<int, std::vector<std::string>> columns;
    for (const std::string& text : told)
        for (const auto& [column, cell] : cells_of(text))
            columns[column].push_back(cell);

    std::map<int, int> places;
    for (const auto& [column, cells] : columns) {
        const auto holds_most = [&](int place) {
            return 2 * std::ranges::count_if(cells,
                                             [&](auto& cell) {
                                                 return present.contains({place, cell});
                                             }) >=
                   std::ssize(cells);
        };
        const auto all = std::views::iota(0, end);
        places[column] =
            holds_most(column) ? column : static_cast<int>(std::ranges::find_if(all, holds_most) - all.begin());
    }
    std::vector<std::string> moved;
    for (const std::string& text : told) {
        std::vector<std::string> cells(end + 1, "\t");  // the last one: of columns that are gone
        for (const auto& [column, cell] : cells_of(text))
            cells[places[column]] = cell;
        cells.pop_back();
        std::string& line = moved.emplace_back(place_of(text));
        for (const std::string& cell : cells)
            line += cell;
        line.resize(line.find_last_not_of('\t') + 1);
    }
    return moved;
}

namespace {
class Search {
public:
    Search(const std::vector<std::string>& now, const std::vector<std::string>& told)
        : found(now.size()), now_(now), told_(told)
    {
        for (int i = 0; i < static_cast<int>(told.size()); ++i)
            left_.insert(i);
    }

    void find_by(std::string (*key)(const std::string&))
    {
        std::multimap<std::string, int> by_key;
        for (const int one : left_)
            by_key.emplace(key(told_[one]), one);
        for (size_t i = 0; i < now_.size(); ++i)
            if (const auto one = found[i].told < 0 ? by_key.find(key(now_[i])) : by_key.end(); one != by_key.end()) {
                take(i, one->second);
                by_key.erase(one);
            }
    }

    // Who has moved house still has his name. But who only shares name and house with one who is gone is of his family,
    // and among many there is always one who has something in common with him.
    void find_alike()
    {
        if (left_.empty() || now_.empty())
            return;
        for (const std::string& text : now_)
            cells_now_.push_back(cells_of(text));
        for (size_t i = 0; i < now_.size(); ++i)
            for (const Cell& cell : cells_now_[i])
                having_[cell].push_back(i);
        const double of_strangers = chance_of_strangers();
        std::set<std::pair<Alike, int>> pairs;  // the best first: nobody takes a row that is more like another one
        const auto look_for = [&](int one) {
            if (const auto again = most_alike(told_[one]); again && again->chance < of_strangers)
                pairs.emplace(*again, one);
        };
        std::ranges::for_each(left_, look_for);
        while (!pairs.empty()) {
            const auto [again, one] = pairs.extract(pairs.begin()).value();
            if (found[again.row].told < 0)
                take(again.row, one);
            else
                look_for(one);
        }
    }

    std::vector<FoundAgain> found;
    bool some_moved = false;

private:
    void take(size_t i, int one)
    {
        found[i] = {one, texts_of(now_[i]) != texts_of(told_[one])};
        some_moved |= place_of(now_[i]) != place_of(told_[one]);
        left_.erase(one);
    }

    struct Alike {
        double chance;  // how many would have all that in common without being the same
        bool has_moved;
        size_t row;
        auto operator<=>(const Alike&) const = default;
    };

    std::optional<Alike> most_alike(const std::string& text, std::optional<size_t> itself = {})
    {
        constexpr size_t usual = 100;
        const auto count = static_cast<double>(now_.size());
        const std::vector<Cell> cells = cells_of(text);
        std::map<size_t, double> chances;
        for (const Cell& cell : cells)
            if (const auto having = having_.find(cell); having != having_.end() && having->second.size() <= usual)
                for (const size_t i : having->second)
                    chances.try_emplace(i, count).first->second *=
                        static_cast<double>(having->second.size() - (itself ? 1 : 0)) / count;
        std::set<Alike> others;
        for (const auto& [i, chance] : chances)
            if (chance <= 1 && (itself ? i != *itself : found[i].told < 0))
                others.insert({chance, place_of(now_[i]) != place_of(text), i});
        const auto best = std::ranges::find_if(
            others, [&](const Alike& other) { return tells_apart(common_columns(cells, cells_now_[other.row])); });
        return best == others.end() ? std::nullopt : std::optional(*best);
    }

    // Hardly any of those that are there now have more in common with another one.
    double chance_of_strangers()
    {
        constexpr size_t asked = 40;
        std::vector<double> chances;
        for (size_t i = 0; i < now_.size(); i += std::max<size_t>(now_.size() / asked, 1)) {
            const auto other = most_alike(now_[i], i);
            chances.push_back(other ? other->chance : HUGE_VAL);
        }
        std::ranges::sort(chances);
        return chances[chances.size() / hardly_any];
    }

    static std::vector<int> common_columns(const std::vector<Cell>& a, const std::vector<Cell>& b)
    {
        std::vector<Cell> common;
        std::ranges::set_intersection(a, b, std::back_inserter(common));
        std::vector<int> columns;
        std::ranges::transform(common, std::back_inserter(columns), &Cell::first);
        return columns;
    }

    // Whether hardly any have the same in all these columns
    bool tells_apart(const std::vector<int>& columns)
    {
        const auto [known, is_new] = are_telling_.try_emplace(columns);
        if (is_new) {
            std::map<std::vector<Cell>, size_t> groups;
            for (const std::vector<Cell>& cells : cells_now_) {
                std::vector<Cell> looked_at;
                std::ranges::copy_if(cells, std::back_inserter(looked_at),
                                     [&](const Cell& cell) { return std::ranges::binary_search(columns, cell.first); });
                ++groups[looked_at];
            }
            const auto alone = std::ranges::count(std::views::values(groups), 1u);
            known->second = (now_.size() - alone) * hardly_any <= now_.size();
        }
        return known->second;
    }

    static constexpr size_t hardly_any = 20;  // one of so many

    const std::vector<std::string>&now_, &told_;
    std::set<int> left_;
    std::vector<std::vector<Cell>> cells_now_;
    std::map<Cell, std::vector<size_t>> having_;
    std::map<std::vector<int>, bool> are_telling_;
};
}  // namespace

std::vector<FoundAgain> prt_find_again(const std::vector<std::string>& now, const std::vector<std::string>& told,
                                       Places places)
{
    const std::vector<std::string> told_now = places == Places::move ? in_present_columns(told, now) : told;
    Search search(now, told_now);
    search.find_by(whole_text);
    if (places != Places::tell_all) {
        search.find_by(texts_of);
        search.find_alike();
    }
    if (places != Places::move || !search.some_moved)
        search.find_by(place_of);
    return std::move(search.found);
}
