#include "geometry/uneven_labels.h"

#include <algorithm>
#include <functional>
#include <map>
#include <utility>

#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/orientation.h"
#include "geometry/run_together.h"

// How many labels the series fills from this one on, also on further sheets.
static int series_length(const Elements& elements)
{
    int length = 0;
    for (const ElementRecord& element : elements)
        if (ser_is_spread(element))
            length = std::max(length, element.series_count);
    return length;
}

static bool has_series(const Elements& elements) { return series_length(elements) > 0; }

// What stands beside the series. The catalogue's mark is for one label alone.
static Elements company(Elements elements)
{
    std::erase_if(elements, [](const ElementRecord& e) { return ser_is_spread(e) || e.kind == ElementKind::memo; });
    return elements;
}

static Elements without(Elements elements, const Elements& others)
{
    std::erase_if(elements, [&](const ElementRecord& element) {
        return std::ranges::any_of(others, std::bind_front(ser_is_alike, std::cref(element)));
    });
    return elements;
}

namespace {
struct Company {
    Elements elements;
    std::vector<int> labels;  // that have it
};
}  // namespace

static std::vector<Company> find_companies(const Document& sheet)
{
    std::vector<Company> all;
    for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label) {
        if (!has_series(sheet.labels[label].elements))
            continue;
        Elements elements = company(sheet.labels[label].elements);
        const auto known = std::ranges::find_if(all, [&](const Company& other) {
            return std::ranges::is_permutation(other.elements, elements, ser_is_alike);
        });
        if (known == all.end())
            all.push_back({std::move(elements), {label}});
        else
            known->labels.push_back(label);
    }
    return all;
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

UnevenLabels geo_find_uneven(const Document& sheet)
{
    UnevenLabels uneven;
    const std::vector<Company> all = find_companies(sheet);
    size_t labels = 0;
    for (const Company& some : all)
        labels += some.labels.size();
    const auto usual = std::ranges::max_element(all, {}, [](const Company& some) {
        return std::pair(some.labels.size(), -static_cast<int>(some.elements.size()));
    });
    if (all.size() < 2 || usual->labels.size() * 2 < labels)
        return uneven;
    const int first = all[0].labels.front();
    const bool has_others = labels > 2 || series_length(sheet.labels[first].elements) > 2;
    if (all.size() == 2 && all[0].labels.size() == 1 && has_others) {
        note(uneven.first_and_others, first, without(all[0].elements, all[1].elements));
        note(uneven.first_and_others, all[1].labels.front(), without(all[1].elements, all[0].elements));
        return uneven;
    }
    for (const Company& other : all) {
        const Elements more = without(other.elements, usual->elements), less = without(usual->elements, other.elements);
        if (less.empty())
            note(uneven.missing_elsewhere, other.labels.front(), more);
        else if (more.empty())
            note(uneven.missing_elsewhere, usual->labels.front(), less);
        else if (other.labels.size() == 1 && usual->labels.size() > 1)
            note(uneven.changed, other.labels.front(), more);
    }
    if (lie_on_each_other(sheet, uneven.missing_elsewhere))
        for (const auto& [label, element] : std::exchange(uneven.missing_elsewhere, {}))
            note(uneven.changed, label, {element});
    return uneven;
}

static Elements without_memo(Elements elements)
{
    doc_remove_elements(elements, [](const ElementRecord& element) { return element.kind == ElementKind::memo; });
    return elements;
}

static void make_like_first(Document& sheet)
{
    const auto first = std::ranges::find_if(sheet.labels, has_series, &LabelPosition::elements);
    const Elements source = without_memo(first->elements), wanted = company(source);
    for (auto label = first + 1; label != sheet.labels.end(); ++label) {
        Elements& elements = label->elements;
        if (!has_series(elements))
            continue;
        geo_merge_copies(elements, source);
        doc_remove_elements(elements,
                            [&](const ElementRecord& element) { return !without(company({element}), wanted).empty(); });
    }
}

void geo_make_even(Document& sheet, const UnevenLabels& uneven)
{
    if (!uneven.first_and_others.empty())
        return make_like_first(sheet);
    std::map<int, Elements> sources;  // whole: their order tells what lies below what
    for (const UnevenElement& missing : uneven.missing_elsewhere)
        sources.emplace(missing.label, without_memo(sheet.labels[missing.label].elements));
    for (const auto& [source, elements] : sources)
        for (LabelPosition& label : sheet.labels)
            if (has_series(label.elements))
                geo_merge_copies(label.elements, elements, Likes::kept);
}
