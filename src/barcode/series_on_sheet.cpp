#include <algorithm>
#include <map>
#include <ranges>
#include <set>
#include <tuple>
#include <utility>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/series_company.h"

// Where series lie on the sheet

SeriesStart ser_find_start(const Document& document, const ElementRecord& element)
{
    if (document.current_part < 0)
        for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
            if (const ElementRecord* first = ser_find_in(document.labels[label].elements, element))
                return {label, *first};
    return {document.current_label, element};
}

static bool has_other_series(const Elements& elements, const ElementRecord& series)
{
    return std::ranges::any_of(elements, [&](const ElementRecord& element) {
        return ser_is_spread(element) && !ser_is_same_series(series, element);
    });
}

namespace {
// Labels that a series passes over
struct PassedLabels {
    std::set<int> emptied;  // by the user: their numbers are left out
    std::set<int> foreign;  // of series that stand on none of its labels, or were so: its next number comes behind them
};
}  // namespace

// What most labels have beside their series comes to those that it reaches anew. Labels that it leaves are emptied
// then, unless others have the same without it. Where each has contents of its own, only the series comes and goes.
static void spread(Document& document, const SeriesStart& start, const PassedLabels& passed)
{
    const ElementRecord& first = start.element;
    if (document.current_part >= 0 || !ser_is_spread(first) || first.series_count < 1)
        return;  // parts of a label do not repeat
    const auto is_same = [&](const ElementRecord& element) { return ser_is_same_series(first, element); };
    const auto companies = ser_find_companies(
        document, [&](int label) { return ser_find_in(document.labels[label].elements, first) != nullptr; });
    const SeriesCompany* usual = ser_find_usual(companies);
    Elements brought;
    if (usual && !usual->elements.empty() && usual->labels.back() != start.label) {
        brought = document.labels[usual->labels.front()].elements;
        doc_remove_elements(brought, [&](const ElementRecord& element) {
            return element.kind == ElementKind::memo || (ser_is_spread(element) && !is_same(element));
        });
    }
    const bool takes_company_away =
        !brought.empty() && std::ranges::none_of(document.labels, [&](const LabelPosition& label) {
            return !ser_find_in(label.elements, first) &&
                   std::ranges::is_permutation(label.elements, usual->elements, ser_is_alike);
        });
    const int labels = static_cast<int>(document.labels.size());
    int ahead = -1;
    for (int label = 0; label < labels; ++label) {
        if (passed.foreign.contains(label))
            continue;
        Elements& elements = document.labels[label].elements;
        if (label >= start.label)
            ++ahead;
        if (ahead < 0 || ahead >= first.series_count) {
            if (takes_company_away && ser_find_in(elements, first) && !has_other_series(elements, first))
                elements.clear();
            else
                doc_remove_elements(elements, is_same);
            continue;
        }
        if (elements.empty() && !passed.emptied.contains(label))
            elements = brought;
        const auto old = std::ranges::find_if(elements, is_same);
        ElementRecord next = first;
        ser_advance_element(document, next, ahead);
        ser_take_group_of(next, old != elements.end() ? *old : ElementRecord());
        if (old != elements.end())
            *old = std::move(next);
        else if (static_cast<int>(elements.size()) < document.capacity() && !passed.emptied.contains(label))
            elements.push_back(std::move(next));
    }
}

void ser_spread_series(Document& document, int index)
{
    spread(document, {document.current_label, document.elements()[index]}, {});
}

static std::set<int> labels_of_others(const Document& document, const ElementRecord& series)
{
    std::set<std::pair<ElementKind, int>> on_its_labels;
    for (const LabelPosition& label : document.labels)
        if (ser_find_in(label.elements, series))
            for (const ElementRecord& element : label.elements)
                on_its_labels.insert({element.kind, element.link_number});
    const auto stands_apart = [&](const ElementRecord& other) {
        return ser_is_spread(other) && !on_its_labels.contains({other.kind, other.link_number});
    };
    std::set<int> labels;
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
        if (std::ranges::any_of(document.labels[label].elements, stands_apart))
            labels.insert(label);
    return labels;
}

// Emptied are those of the first labels that the series reached and that hold it no longer. Where it stands alone, like
// that of a single label from its file, it stays so.
static PassedLabels find_passed(const Document& document, const SeriesStart& start, size_t labels)
{
    std::set<int> on_sheet = {start.element.series_count};  // labels still to come, as its elements count them
    for (const LabelPosition& label : document.labels)
        if (const ElementRecord* element = ser_find_in(label.elements, start.element))
            on_sheet.insert(element->series_count);
    PassedLabels passed = {{}, labels_of_others(document, start.element)};
    int label = start.label, to_come = start.element.series_count;
    for (; label < static_cast<int>(labels) && to_come > 0; ++label) {
        const bool holds_it = ser_find_in(document.labels[label].elements, start.element) != nullptr;
        if (!holds_it && on_sheet.contains(to_come))
            passed.foreign.insert(label);
        else if (to_come > *on_sheet.begin())  // it has gone on behind this label without that number
            passed.foreign.erase(label);
        if (passed.foreign.contains(label))
            continue;
        if (!holds_it)
            passed.emptied.insert(label);
        --to_come;
    }
    const int reached = start.element.series_count - to_come;
    const bool stands_alone = !passed.emptied.empty() && static_cast<int>(passed.emptied.size()) == reached - 1;
    for (; stands_alone && label < static_cast<int>(document.labels.size()); ++label)
        passed.emptied.insert(label);
    return passed;
}

void ser_spread_changed_series(Document& document, const SeriesStart& start)
{
    spread(document, start, find_passed(document, ser_find_start(document, start.element), document.labels.size()));
}

int16_t ser_free_link_number(const Document& document)
{
    std::set<int16_t> used;
    auto note = [&](const Elements& elements) {
        for (const ElementRecord& element : elements)
            if (ser_is_spread(element))
                used.insert(element.link_number);
    };
    for (const LabelPosition& label : document.labels)
        note(label.elements);
    for (const Elements& part : document.parts)
        note(part);
    int16_t number = 1;
    while (used.contains(number))
        ++number;
    return number;
}

// What a new element on the open label is a copy of
static bool has_original(const Document& document, const ElementRecord& copy)
{
    return std::ranges::any_of(document.elements(), [&](const ElementRecord& other) {
        return &other != &copy && ser_is_same_series(copy, other) && copy.number() == other.number() &&
               copy.series_count == other.series_count;
    });
}

void ser_redistribute_series(Document& document, int index)
{
    ElementRecord& copy = document.elements()[index];
    SeriesStart start = {document.current_label, copy};
    PassedLabels passed;  // labels without the original
    if (has_original(document, copy)) {
        start = ser_find_start(document, copy);
        passed = find_passed(document, start, document.labels.size());
        ser_become_like(document, start.element, copy);
    }
    start.element.link_number = copy.link_number = ser_free_link_number(document);
    spread(document, start, passed);
}

static void fill_like_first(Document& document)
{
    const Elements first = ser_without_memo(document.labels.front().elements);
    if (std::ranges::none_of(first, ser_is_spread) || doc_has_fields(first))  // records fill the labels themselves
        return;
    for (LabelPosition& label : document.labels | std::views::drop(1))
        label.elements = first;
}

void ser_spread_all(Document& document, size_t labels_before)
{
    if (labels_before == 1)
        fill_like_first(document);
    labels_before = std::min(labels_before, document.labels.size());
    std::set<std::pair<ElementKind, int16_t>> known;
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label) {
        const Elements elements = document.labels[label].elements;
        for (const ElementRecord& element : elements)
            if (ser_is_spread(element) && known.insert({element.kind, element.link_number}).second)
                spread(document, {label, element}, find_passed(document, {label, element}, labels_before));
    }
}

static void separate_series(Document& document)
{
    // The second element of one kind and number on a label belongs to another series than the first, and so on.
    std::map<std::tuple<ElementKind, int16_t, int>, int16_t> new_numbers;
    for (LabelPosition& label : document.labels) {
        std::map<std::pair<ElementKind, int16_t>, int> met;
        for (ElementRecord& element : label.elements) {
            if (!ser_is_spread(element))
                continue;
            const int before = met[{element.kind, element.link_number}]++;
            if (before == 0)
                continue;
            int16_t& number = new_numbers[{element.kind, element.link_number, before}];
            if (number == 0)
                number = ser_free_link_number(document);
            element.link_number = number;
        }
    }
}

void ser_refresh_sheet_series(Document& document, bool is_older_sheet)
{
    separate_series(document);
    const auto is_empty = [](const LabelPosition& label) { return label.elements.empty(); };
    if (is_older_sheet && std::all_of(document.labels.begin() + 1, document.labels.end(), is_empty))
        ser_spread_all(document);
}
