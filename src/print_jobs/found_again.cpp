#include "print_jobs/found_again.h"

#include <map>
#include <optional>
#include <set>
#include <utility>

static std::string whole_text(const std::string& text) { return text; }
static std::string place_of(const std::string& text) { return text.substr(0, text.find('\t')); }
static std::string texts_of(const std::string& text) { return text.substr(place_of(text).size()); }

// Each with its column in front
static std::vector<std::string> cells_of(const std::string& text)
{
    std::vector<std::string> cells;
    int column = 0;
    for (size_t start = text.find('\t'); start != std::string::npos; ++column) {
        const size_t end = text.find('\t', start + 1);
        if (const std::string cell = text.substr(start, end - start); cell != "\t")
            cells.push_back(std::to_string(column) + cell);
        start = end;
    }
    return cells;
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

    // Who has moved house still has his name. The fewer others have what two of them have in common, the less it can be
    // by chance.
    void find_alike()
    {
        if (left_.empty())
            return;
        constexpr size_t usual = 100;
        const auto count = static_cast<double>(now_.size());
        std::map<std::string, std::vector<size_t>> having;
        for (size_t i = 0; i < now_.size(); ++i)
            for (const std::string& cell : cells_of(now_[i]))
                having[cell].push_back(i);
        for (const int one : std::set(left_)) {
            std::map<size_t, double> expected;  // how many would have all that by chance
            for (const std::string& cell : cells_of(told_[one]))
                if (const auto others = having.find(cell); others != having.end() && others->second.size() <= usual)
                    for (const size_t i : others->second)
                        expected.try_emplace(i, count).first->second *=
                            static_cast<double>(others->second.size()) / count;
            std::pair<double, bool> least = {1, true};
            std::optional<size_t> best;
            for (const auto& [i, chance] : expected)
                if (const std::pair here = {chance, place_of(now_[i]) != place_of(told_[one])};
                    found[i].told < 0 && here <= least)
                    least = here, best = i;
            if (best)
                take(*best, one);
        }
    }

    std::vector<FoundAgain> found;

private:
    void take(size_t i, int one)
    {
        found[i] = {one, texts_of(now_[i]) != texts_of(told_[one])};
        left_.erase(one);
    }

    const std::vector<std::string>&now_, &told_;
    std::set<int> left_;
};
}  // namespace

std::vector<FoundAgain> prt_find_again(const std::vector<std::string>& now, const std::vector<std::string>& told,
                                       bool by_place_alone)
{
    Search search(now, told);
    search.find_by(whole_text);
    if (!by_place_alone) {
        search.find_by(texts_of);
        search.find_alike();
    }
    search.find_by(place_of);
    return std::move(search.found);
}
