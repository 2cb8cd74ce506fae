#include "print_jobs/found_again.h"

#include <map>
#include <set>

static std::string whole_text(const std::string& text) { return text; }
static std::string place_of(const std::string& text) { return text.substr(0, text.find('\t')); }
static std::string texts_of(const std::string& text) { return text.substr(place_of(text).size()); }

std::vector<FoundAgain> prt_find_again(const std::vector<std::string>& now, const std::vector<std::string>& told,
                                       bool by_place_alone)
{
    std::vector<FoundAgain> found(now.size());
    std::set<int> left;
    for (int i = 0; i < static_cast<int>(told.size()); ++i)
        left.insert(i);
    for (const auto key : {whole_text, by_place_alone ? place_of : texts_of, place_of}) {
        std::multimap<std::string, int> by_key;
        for (const int one : left)
            by_key.emplace(key(told[one]), one);
        for (size_t i = 0; i < now.size(); ++i)
            if (const auto one = found[i].told < 0 ? by_key.find(key(now[i])) : by_key.end(); one != by_key.end()) {
                found[i] = {one->second, texts_of(now[i]) != texts_of(told[one->second])};
                left.erase(one->second);
                by_key.erase(one);
            }
    }
    return found;
}
