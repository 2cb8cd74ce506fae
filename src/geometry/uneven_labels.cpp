#include "geometry/uneven_labels.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <ranges>
#include <utility>

#include "doc/linked_elements.h"
#include "doc/series_company.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/orientation.h"
#include "geometry/run_together.h"

static bool has_series(const Elements& elements)
{
    return std::ranges::any_of(elements, [](const ElementRecord& e) { return ser_is_spread(e) && e.series_count > 0; });
}

static Elements without(Elements elements, const Elements& others)
{
    std::erase_if(elements, std::bind_front(ser_stands_among, std::cref(others)));
    return elements;
}

namespace {
// What stands beside a series, each once
struct Standing {
    ElementRecord element;
    std::set<int> labels;
    RECT box;
};
}  // namespace

static std::vector<Standing> find_standing(const Document& sheet, const std::set<int>& labels)
{
    const View units = geo_unit_view(sheet);
    std::vector<Standing> all;
    for (const int label : labels)
        for (const ElementRecord& element : ser_without_series(sheet.labels[label].elements)) {
            auto known = std::ranges::find_if(all, [&](const Standing& other) {
                return other.element.text == element.text && ser_is_alike(other.element, element);
            });
            if (known == all.end())
                known = all.insert(known, {element, {}, geo_get_exact_box({sheet, units}, element)});
            known->labels.insert(label);
        }
    return all;
}

static void note(std::vector<UnevenElement>& noted, const std::vector<Standing>& all, const Elements& elements)
{
    for (const Standing& one : all)
        if (ser_stands_among(elements, one.element) &&
            std::ranges::none_of(noted, std::bind_front(ser_is_alike, std::cref(one.element)), &UnevenElement::element))
            noted.push_back({*one.labels.begin(), one.element});
}

// Each on labels of its own, in one place
static bool are_rivals(const Standing& a, const Standing& b)
{
    return geo_run_together(a.box, b.box) &&
           std::ranges::none_of(a.labels, [&](int label) { return b.labels.contains(label); });
}

static std::vector<std::set<int>> find_groups(const Document& sheet)
{
    struct Group {
        Elements elements;  // of all its labels, each once
        std::set<int> labels;
    };
    std::vector<Group> groups;
    for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label) {
        const Elements& elements = sheet.labels[label].elements;
        if (!has_series(elements))
            continue;
        auto group = std::ranges::find_if(
            groups, [&](const Group& other) { return ser_share_series(elements, other.elements); });
        if (group == groups.end())
            group = groups.insert(group, Group());
        std::ranges::copy(without(elements, group->elements), std::back_inserter(group->elements));
        group->labels.insert(label);
    }
    std::vector<std::set<int>> labels;
    std::set<int> all;
    for (Group& group : groups) {
        group.elements = ser_without_series(std::move(group.elements));
        labels.push_back(group.labels);
        all.merge(std::set(group.labels));
    }
    const bool is_one_lettering = std::ranges::any_of(groups, [&](const Group& group) {
        return std::ranges::all_of(groups,
                                   [&](const Group& other) { return without(other.elements, group.elements).empty(); });
    });
    return is_one_lettering ? std::vector{all} : labels;
}

static UnevenLabels find_uneven_among(const Document& sheet, const std::set<int>& labels)
{
    UnevenLabels uneven;
    uneven.labels = labels;
    const int first = *labels.begin();
    const std::vector<Standing> all = find_standing(sheet, labels);
    // Of two labels it is the second's: the first, where a series is designed, may have been changed since.
    const auto is_usual = [&](const Standing& one) {
        return one.labels.size() * 2 + !one.labels.contains(first) > labels.size();
    };
    Elements usual, own;
    bool are_lettered_apart = false;
    for (const Standing& one : all) {
        const auto is_rival = std::bind_front(are_rivals, std::cref(one));
        if (is_usual(one)) {
            usual.push_back(one.element);
        } else if (std::ranges::none_of(all | std::views::filter(is_usual), is_rival)) {
            own.push_back(one.element);
            are_lettered_apart |= std::ranges::any_of(all, is_rival);
        }
    }
    if (!are_lettered_apart)
        own.clear();  // it was added later
    Document compared = sheet;
    for (const int label : labels)
        compared.labels[label].elements = without(sheet.labels[label].elements, own);
    for (const auto& [elements, alike] :
         ser_find_companies(compared, [&](int label) { return labels.contains(label); })) {
        const Elements more = without(elements, usual), less = without(usual, elements);
        if (alike == std::vector{first} && !less.empty()) {
            note(uneven.first_and_others, all, more);
            note(uneven.first_and_others, all, less);
        } else if (less.empty() || more.empty()) {
            note(uneven.missing_elsewhere, all, more);
            note(uneven.missing_elsewhere, all, less);
        } else if (alike.size() == 1) {
            note(uneven.changed, all, more);
        }
    }
    const auto is_lettered = [&](int label) {
        return std::ranges::any_of(sheet.labels[label].elements, std::bind_front(ser_stands_among, std::cref(own)));
    };
    if (std::ranges::count_if(labels, is_lettered) * 2 <= static_cast<int>(labels.size()))
        note(uneven.changed, all, own);
    return uneven;
}

std::vector<UnevenLabels> geo_find_uneven(const Document& sheet)
{
    std::vector<UnevenLabels> uneven;
    for (const std::set<int>& labels : find_groups(sheet))
        uneven.push_back(find_uneven_among(sheet, labels));
    return uneven;
}

// From one label to the others, where it takes the place of what goes. What else they have there stays.
static void bring(Document& sheet, const std::set<int>& labels, int source, const Elements& come, const Elements& go)
{
    const Scene units = {sheet, geo_unit_view(sheet)};
    const auto lies_on = [&](const ElementRecord& a, const ElementRecord& b) {
        return geo_run_together(geo_get_exact_box(units, a), geo_get_exact_box(units, b));
    };
    const Elements there = ser_without_memo(sheet.labels[source].elements);
    for (const int label : labels) {
        if (label == source)
            continue;
        Elements& elements = sheet.labels[label].elements;
        Elements more = come;
        for (ElementRecord& element : elements) {
            const auto next = std::ranges::find_if(more, std::bind_front(lies_on, std::cref(element)));
            if (next == more.end() || !ser_stands_among(go, element))
                continue;
            ser_take_group_of(*next, element);
            element = std::move(*next);
            more.erase(next);
        }
        doc_remove_elements(elements, std::bind_front(ser_stands_among, std::cref(go)));
        const Elements own = without(ser_without_series(elements), there);
        Elements copies = there;  // their order tells what lies below what
        doc_remove_elements(copies, [&](const ElementRecord& copy) {
            const bool comes =
                ser_stands_among(more, copy) && std::ranges::none_of(own, std::bind_front(lies_on, std::cref(copy)));
            return !comes && !ser_is_spread(copy) && !ser_stands_among(elements, copy);
        });
        geo_merge_copies(elements, copies, Likes::kept);
    }
}

void geo_make_even(Document& sheet, const UnevenLabels& uneven)
{
    const int first = *uneven.labels.begin();
    Elements come, go;
    for (const auto& [label, element] : uneven.first_and_others)
        (label == first ? come : go).push_back(element);
    if (!uneven.first_and_others.empty())
        return bring(sheet, uneven.labels, first, come, go);
    std::map<int, Elements> sources;
    for (const auto& [label, element] : uneven.missing_elsewhere)
        sources[label].push_back(element);
    for (const auto& [source, elements] : sources)
        bring(sheet, uneven.labels, source, elements, {});
}
