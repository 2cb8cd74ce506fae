#include "geometry/counterparts.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string>
#include <utility>

#include "doc/element_kinds.h"
#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "support/gdi.h"

// Percent of their letters with which both begin or end
static int likeness(const std::string& a, const std::string& b)
{
    const size_t longest = std::max(a.size(), b.size()), shortest = std::min(a.size(), b.size());
    const size_t beginning = std::ranges::mismatch(a, b).in1 - a.begin();
    size_t same = beginning;
    while (same < shortest && a[a.size() - 1 - same + beginning] == b[b.size() - 1 - same + beginning])
        ++same;
    return longest == 0 ? 0 : static_cast<int>(100 * same / longest);
}

namespace {
struct Placed {
    ElementRecord element;
    RECT box;  // of an upright line as if it were level
};
}  // namespace
using Costs = std::vector<std::vector<int>>;  // of a pair from two lists
constexpr int cost_of_none = 100, never = 1000;

static Placed placed(const Scene& units, const ElementRecord& element)
{
    const int height = std::abs(element.letter_height());
    if (element.is_arc_text())  // a longer one on the same bow reaches farther down, but stands there
        return {element, {element.left, element.top, element.left + 1, element.top + height}};
    const RECT box = geo_get_exact_box(units, element);
    return {element, element.runs_upright() ? RECT{box.top, box.left, box.bottom, box.right} : box};
}

static int difference(const Placed& a, const Placed& b)
{
    constexpr int other_text = 115, other_look = 20, turned = 90;
    const ElementRecord &one = a.element, &other = b.element;
    if (ser_is_spread(one) || !geo_are_of_one_kind(one, other))
        return never;
    const bool look_alike = one.color == other.color && one.face_name == other.face_name;
    const bool is_on_bow = one.is_arc_text() || other.is_arc_text();  // whose angle tells where its first letter is
    return (look_alike ? 0 : other_look) + (one.is_text() && !is_on_bow && one.angle != other.angle ? turned : 0) +
           other_text * (100 - likeness(doc_content(one), doc_content(other))) / 100;
}

static int distance(const RECT& a, const RECT& b, int way = 0)  // when the first has moved down by that
{
    constexpr int elsewhere = 100;  // a line away or farther
    const int aside = std::max<int>({0, a.left - b.right, b.left - a.right});
    const int height = std::max<int>({1, height_of(a), height_of(b)});
    return std::min<int>(elsewhere, elsewhere * (std::abs(a.top - b.top - way) + aside) / height);
}

// The pairs that cost least, in the order of both lists
static std::vector<std::pair<int, int>> align(const Costs& costs, int& sum)
{
    const int count = static_cast<int>(costs.size()), count_there = static_cast<int>(costs.front().size());
    Costs sums(count + 1, std::vector<int>(count_there + 1));  // from there to the ends
    for (int i = count; i >= 0; --i)
        for (int there = count_there; there >= 0; --there)
            sums[i][there] = i == count || there == count_there
                                 ? cost_of_none * (count - i + count_there - there)
                                 : std::min({sums[i + 1][there] + cost_of_none, sums[i][there + 1] + cost_of_none,
                                             sums[i + 1][there + 1] + costs[i][there]});
    std::vector<std::pair<int, int>> pairs;
    for (int i = 0, there = 0; i < count && there < count_there;)
        if (sums[i][there] == sums[i + 1][there] + cost_of_none)
            ++i;
        else if (sums[i][there] == sums[i][there + 1] + cost_of_none)
            ++there;
        else
            pairs.emplace_back(i++, there++);
    sum = sums[0][0];
    return pairs;
}

// What each element is and has been: on the other label it may still be like that.
static std::vector<std::vector<Placed>> find_versions(const Scene& units, const Elements& open,
                                                      const std::vector<const Elements*>& earlier)
{
    std::vector<std::vector<Placed>> versions;
    for (const ElementRecord& element : open) {
        versions.push_back({placed(units, element)});
        for (const Elements* label : earlier)
            if (const int before = doc_find_origin(element.origin, *label);
                before >= 0 && !std::ranges::count(versions.back(), (*label)[before], &Placed::element))
                versions.back().push_back(placed(units, (*label)[before]));
    }
    return versions;
}

// Both lists come from one that has been changed here and there. Elements are a pair unless they say something else and
// stand elsewhere as well, which counts little on labels that have each line of their own. Several lines may have moved
// by the same way, which counts once.
std::vector<int> geo_find_counterparts(const Scene& units, const Elements& open, const Elements& label,
                                       const std::vector<const Elements*>& earlier)
{
    constexpr int common_move = 85, left_behind = 5, rather_than_none = 2 * cost_of_none - 1;
    std::vector<int> counterparts(open.size(), -1);
    if (open.empty() || label.empty())
        return counterparts;
    const std::vector<std::vector<Placed>> versions = find_versions(units, open, earlier);
    std::vector<Placed> others;
    for (const ElementRecord& element : label)
        others.push_back(placed(units, element));

    std::map<int, int> ways = {{0, 0}};  // down, and how much speaks for each
    for (const std::vector<Placed>& one : versions)
        for (const Placed& other : others)
            for (const Placed& version : one)
                if (const int way = version.box.top - other.box.top; way != 0 && other.element.is_text())
                    ways[way] += std::max(0, 100 - difference(version, other));
    const int common_way = std::ranges::max_element(ways, {}, &std::pair<const int, int>::second)->first;
    const auto is_common = [&](const ElementRecord& element) {
        return doc_find_origin(element.origin, label) >= 0 ||
               (element.is_text() && std::ranges::count(label, doc_content(element), doc_content));
    };
    const bool are_typed_alike = std::ranges::equal(open, label, {}, &ElementRecord::kind, &ElementRecord::kind) &&
                                 std::ranges::none_of(open, is_common);
    const int most = are_typed_alike ? rather_than_none : never;
    Costs costs(open.size(), std::vector<int>(label.size(), never)), moved = costs;
    for (size_t i = 0; i < open.size(); ++i)
        for (size_t there = 0; there < label.size(); ++there)
            for (const Placed& version : versions[i]) {
                const Placed& other = others[there];
                const int differs = difference(version, other), cost = differs + distance(version.box, other.box);
                if (differs >= never)
                    continue;
                costs[i][there] = std::min({costs[i][there], cost, most});
                moved[i][there] =
                    std::min({moved[i][there], cost + left_behind, most,
                              differs + distance(version.box, other.box, other.element.is_text() ? common_way : 0)});
            }

    const auto make_pair = [&](size_t i, size_t there) {
        counterparts[i] = static_cast<int>(there);
        for (Costs* all : {&costs, &moved}) {
            (*all)[i].assign(label.size(), never);
            for (std::vector<int>& row : *all)
                row[there] = never;
        }
    };
    for (size_t i = 0; i < open.size(); ++i)
        for (size_t there = 0; there < label.size(); ++there)
            if (open[i].origin != 0 && open[i].origin == label[there].origin && costs[i][there] < never)
                make_pair(i, there);
    while (true) {  // once more for what has come to another place of the list
        int cost = 0, cost_of_moved = 0;
        auto pairs = align(costs, cost), pairs_of_moved = align(moved, cost_of_moved);
        if (cost_of_moved + common_move < cost)
            pairs = std::move(pairs_of_moved);
        if (pairs.empty())
            return counterparts;
        for (const auto& [i, there] : pairs)
            make_pair(i, there);
    }
}
