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

static void note(std::vector<UnevenElement>& noted, int label, const Elements& elements)
{
    for (const ElementRecord& element : elements)
        if (std::ranges::none_of(noted, std::bind_front(ser_is_alike, std::cref(element)), &UnevenElement::element))
            noted.push_back({label, element});
}

// Who letters labels one by one writes in the same place: no label could have all of that.
static bool lie_on_each_other(const Document& sheet, const std::vector<UnevenElement>& missing)
{
    const View units = geo_unit_view(sheet);
    std::vector<RECT> boxes;
    for (const UnevenElement& one : missing)
        boxes.push_back(geo_get_exact_box({sheet, units}, one.element));
    for (size_t i = 0; i < missing.size(); ++i)
        for (size_t j = i + 1; j < missing.size(); ++j)
            if (missing[i].label != missing[j].label && geo_run_together(boxes[i], boxes[j]))
                return true;
    return false;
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
        auto group = std::ranges::find_if(groups, [&](const Group& other) {
            return std::ranges::any_of(elements, std::bind_front(ser_find_in, std::cref(other.elements)));
        });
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
    const std::vector<SeriesCompany> all = ser_find_companies(sheet, [&](int label) { return labels.contains(label); });
    const SeriesCompany* usual = ser_find_usual(all);
    if (!usual)
        return uneven;
    for (const SeriesCompany& other : all) {
        const Elements more = without(other.elements, usual->elements), less = without(usual->elements, other.elements);
        if (&other == &all.front() && other.labels.size() == 1 && !less.empty()) {
            note(uneven.first_and_others, other.labels.front(), more);
            note(uneven.first_and_others, usual->labels.front(), less);
        } else if (less.empty()) {
            note(uneven.missing_elsewhere, other.labels.front(), more);
        } else if (more.empty()) {
            note(uneven.missing_elsewhere, usual->labels.front(), less);
        } else if (other.labels.size() == 1) {
            note(uneven.changed, other.labels.front(), more);
        }
    }
    if (lie_on_each_other(sheet, uneven.missing_elsewhere))
        for (const auto& [label, element] : std::exchange(uneven.missing_elsewhere, {}))
            note(uneven.changed, label, {element});
    return uneven;
}

std::vector<UnevenLabels> geo_find_uneven(const Document& sheet)
{
    std::vector<UnevenLabels> uneven;
    for (const std::set<int>& labels : find_groups(sheet))
        uneven.push_back(find_uneven_among(sheet, labels));
    return uneven;
}

// Labels that have something else there keep it.
static void take_changes_of_first(Document& sheet, const UnevenLabels& uneven)
{
    const int first = *uneven.labels.begin();
    Elements come, go;
    for (const auto& [label, element] : uneven.first_and_others)
        (label == first ? come : go).push_back(element);
    const Elements source = ser_without_memo(sheet.labels[first].elements);
    for (const int label : uneven.labels | std::views::drop(1)) {
        Elements& elements = sheet.labels[label].elements;
        if (!without(go, elements).empty())
            continue;
        Elements copies = source;
        doc_remove_elements(copies, [&](const ElementRecord& element) {
            return !ser_is_spread(element) && !ser_stands_among(come, element) && !ser_stands_among(elements, element);
        });
        geo_merge_copies(elements, copies);
        doc_remove_elements(elements, std::bind_front(ser_stands_among, std::cref(go)));
    }
}

void geo_make_even(Document& sheet, const UnevenLabels& uneven)
{
    if (!uneven.first_and_others.empty())
        return take_changes_of_first(sheet, uneven);
    std::map<int, Elements> sources;  // whole: their order tells what lies below what
    for (const UnevenElement& missing : uneven.missing_elsewhere)
        sources.emplace(missing.label, ser_without_memo(sheet.labels[missing.label].elements));
    for (const auto& [source, elements] : sources)
        for (const int label : uneven.labels)
            geo_merge_copies(sheet.labels[label].elements, elements, Likes::kept);
}
