#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <ranges>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

#include "barcode/number_request.h"
#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/series_company.h"

// Where series lie on the sheet. A new one begins on the open label and goes on over those behind it, with the series
// that stands there. A changed one keeps its labels: those that the user has emptied between them stay so, with their
// numbers left out; a longer one goes on behind the last. Both pass over the labels of other series without losing
// a number, unless the user wants those replaced.

SeriesStart ser_find_start(const Document& document, const ElementRecord& element)
{
    if (document.current_part < 0)
        for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
            if (const ElementRecord* first = ser_find_in(document.labels[label].elements, element))
                return {label, *first};
    return {document.current_label, element};
}

// ---- Its labels

// The label of each number of a series, from the first to the last that is on the sheet
using Places = std::vector<int>;
static constexpr int nowhere = -1;  // the user has emptied that label

static Places find_places(const Document& document, const ElementRecord& series)
{
    if (document.current_part >= 0)
        return {document.current_label};  // parts of a label do not repeat
    const int count = ser_find_start(document, series).element.series_count;
    Places places;
    for (int label = 0; label < std::ssize(document.labels); ++label)
        if (const ElementRecord* element = ser_find_in(document.labels[label].elements, series)) {
            const ptrdiff_t ahead = count - element->series_count;
            places.resize(std::max(std::ssize(places), ahead), nowhere);
            places.push_back(label);
        }
    return places;
}

// Labels of other series are those that have none in common with these elements.
static bool is_open_to(const Elements& elements, const LabelPosition& label)
{
    return std::ranges::none_of(label.elements, ser_is_spread) || ser_share_series(label.elements, elements);
}

// How many numbers of a series come on the next sheets
static int count_to_come(const Document& document, const ElementRecord& series)
{
    int to_come = series.series_count;
    for (const LabelPosition& label : document.labels)
        if (const ElementRecord* element = ser_find_in(label.elements, series))
            to_come = element->series_count - 1;
    return to_come;
}

int ser_labels_left(const Document& document)
{
    const auto labels = document.labels | std::views::drop(document.current_label);
    return std::ranges::count_if(labels, std::bind_front(is_open_to, std::cref(labels.front().elements)));
}

// ---- What goes there

// The series with what its last labels have beside it; a single one may be an exception, and the first may have been
// changed since the others were made. Nothing where each has contents of its own.
static Elements find_usual_label(const Document& document, const ElementRecord& series, int start)
{
    auto companies = ser_find_companies(
        document, [&](int label) { return ser_find_in(document.labels[label].elements, series) != nullptr; });
    std::erase_if(companies, [&](const SeriesCompany& company) {
        return !company.elements.empty() && company.labels == std::vector{start};
    });
    size_t all = 0, alike = 0;
    const SeriesCompany* usual = nullptr;
    for (const SeriesCompany& company : companies) {
        all += company.labels.size();
        if (company.labels.size() == 1 && companies.size() > 1)
            continue;
        alike += company.labels.size();
        if (!usual || company.labels.back() > usual->labels.back())
            usual = &company;
    }
    if (!usual || usual->elements.empty() || alike * 2 <= all)
        return {};
    Elements elements = ser_without_memo(document.labels[usual->labels.front()].elements);
    doc_remove_elements(elements, [&](const ElementRecord& element) {
        return ser_is_spread(element) && !ser_is_same_series(element, series);
    });
    return elements;
}

static void put_on(Elements& label, ElementRecord number, int capacity)
{
    const auto old = std::ranges::find_if(label, std::bind_front(ser_is_same_series, std::cref(number)));
    ser_take_group_of(number, old != label.end() ? *old : ElementRecord());
    if (old != label.end())
        *old = std::move(number);
    else if (std::ssize(label) < capacity)
        label.push_back(std::move(number));
}

// Empty labels that the series reaches become as most of its others are. Those that it leaves are emptied then, unless
// one that never had it has the same beside it.
static void lay(Document& document, const ElementRecord& first, const Places& places)
{
    if (document.current_part >= 0 || first.series_count < 1)
        return;  // parts of a label do not repeat
    const Elements usual = find_usual_label(document, first, places.front()), beside = ser_without_series(usual);
    const bool empties = !usual.empty() && std::ranges::none_of(document.labels, [&](const LabelPosition& label) {
        return std::ranges::is_permutation(label.elements, beside, ser_is_alike);
    });
    for (int label = 0; label < std::ssize(document.labels); ++label) {
        Elements& elements = document.labels[label].elements;
        const auto ahead = static_cast<int>(std::ranges::find(places, label) - places.begin());
        if (ahead < std::ssize(places) && ahead < first.series_count) {
            if (elements.empty())
                elements = usual;
            ElementRecord number = first;
            ser_advance_element(document, number, ahead);
            put_on(elements, std::move(number), document.capacity());
        } else if (ser_find_in(elements, first)) {
            doc_remove_elements(elements, std::bind_front(ser_is_same_series, std::cref(first)));
            if (empties && std::ranges::none_of(elements, ser_is_spread))
                elements.clear();
        }
    }
}

// Numbers still to come beside a series go on with it.
static void lay_others_beside(Document& document, const ElementRecord& series, const Places& places)
{
    for (const ElementRecord& other : Elements(document.elements()) | std::views::filter(ser_is_spread)) {
        if (ser_is_same_series(other, series))
            continue;
        Places its = find_places(document, other);
        std::ranges::copy_if(places, std::back_inserter(its), [last = its.back()](int label) { return label > last; });
        lay(document, ser_find_start(document, other).element, its);
    }
}

// Gives how many labels of others it has taken.
static int go_on(Document& document, const ElementRecord& series, Places& places, Others others)
{
    if (document.current_part >= 0)
        return 0;  // parts of a label do not repeat
    Elements own;  // all that stands on its labels
    for (const LabelPosition& label : document.labels)
        if (ser_find_in(label.elements, series))
            own.insert(own.end(), label.elements.begin(), label.elements.end());
    std::vector<bool> taken(document.labels.size());
    for (int label = places.back() + 1; label < std::ssize(document.labels); ++label) {
        const bool is_open = is_open_to(own, document.labels[label]);
        if (std::ssize(places) < series.series_count && (is_open || others == Others::replaced)) {
            places.push_back(label);
            taken[label] = !is_open;
        }
    }
    const auto count = static_cast<int>(std::ranges::count(taken, true));
    if (count > 0) {
        ser_clear_labels(document, taken);
        lay_others_beside(document, series, places);
    }
    return count;
}

int ser_spread_series(Document& document, int index, Others others)
{
    doc_set_origins(document.elements());  // by which the parts of a series know each other once it is split
    const ElementRecord first = document.elements()[index];
    Places places = {document.current_label};
    const auto other = std::ranges::find_if(document.elements(), [&](const ElementRecord& element) {
        return ser_is_spread(element) && !ser_is_same_series(element, first);
    });
    if (other != document.elements().end()) {
        places = find_places(document, *other);
        places.erase(places.begin(), std::ranges::find(places, document.current_label));
    }
    const int taken = go_on(document, first, places, others);
    lay(document, first, places);
    return taken;
}

static int spread_again(Document& document, const ElementRecord& first, size_t labels_before,
                        Others others = Others::passed_over)
{
    Places places = find_places(document, first);
    places.resize(std::clamp<size_t>(first.series_count, 1, places.size()));
    while (places.back() == nowhere)
        places.pop_back();  // the last number has a label
    const size_t count = places.size();
    const int taken = go_on(document, first, places, others);
    // It went on with the next sheet, not on the next label: the user has emptied that, or it stands alone as in the
    // file of a single label.
    if (taken == 0 && places.size() > count && std::cmp_less(places[count], labels_before) &&
        count_to_come(document, first) > 0)
        places.resize(count);
    lay(document, first, places);
    return taken;
}

int ser_spread_changed_series(Document& document, const ElementRecord& first, Others others)
{
    return spread_again(document, first, document.labels.size(), others);
}

// Series that have lost their last labels have fewer numbers.
static void shorten_series(const Document& before, Document& document)
{
    const Document changed = document;
    for (LabelPosition& label : document.labels)
        for (ElementRecord& element : label.elements)
            if (element.kind == ElementKind::running_number && count_to_come(before, element) == 0)
                element.series_count -= count_to_come(changed, element);
}

void ser_clear_labels(Document& document, const std::vector<bool>& chosen)
{
    const Document before = document;
    for (size_t label = 0; label < document.labels.size(); ++label)
        if (chosen[label])
            document.labels[label].elements.clear();
    shorten_series(before, document);
}

void ser_remove_from_label(Document& document, int index)
{
    const Document before = document;
    doc_remove_element(document.elements(), index);
    shorten_series(before, document);
}

std::vector<bool> ser_find_alike_labels(const Document& document)
{
    const auto alike = ser_find_companies(
        document, [&](int label) { return ser_share_series(document.labels[label].elements, document.elements()); });
    std::vector<bool> found(document.labels.size());
    found[document.current_label] = true;
    if (alike.size() == 1)
        for (const int label : alike.front().labels)
            found[label] = true;
    return found;
}

int16_t ser_free_link_number(const Document& document)
{
    int16_t number = 1;
    const auto is_used = [&](const Elements& elements) {
        return std::ranges::any_of(elements,
                                   [&](const ElementRecord& e) { return ser_is_spread(e) && e.link_number == number; });
    };
    while (std::ranges::any_of(document.labels, is_used, &LabelPosition::elements) ||
           std::ranges::any_of(document.parts, is_used))
        ++number;
    return number;
}

void ser_split_series(Document& document, const ElementRecord& series)
{
    const ElementRecord here = series;
    const int16_t number = ser_free_link_number(document);
    for (int label = 0; label < std::ssize(document.labels); ++label)
        for (ElementRecord& element : document.labels[label].elements)
            if (ser_is_same_series(element, here)) {
                if (label < document.current_label)
                    element.series_count -= here.series_count;
                else
                    element.link_number = number;
            }
}

void ser_redistribute_series(Document& document, int index)
{
    ElementRecord& added = document.elements()[index];
    const ElementRecord copy = added;
    added.link_number = ser_free_link_number(document);
    const ElementRecord* original = ser_find_in(document.elements(), copy);
    // A ticket that goes to a label beside its series takes its number along, not those behind it.
    if (!original && copy.kind == ElementKind::running_number &&
        ser_find_start(document, copy).label != document.current_label)
        added.series_count = 1;
    if (original && original->number() == copy.number() && original->series_count == copy.series_count) {
        ElementRecord first = ser_find_start(document, copy).element;
        ser_become_like(document, first, added);
        first.link_number = added.link_number;
        lay(document, first, find_places(document, copy));
    } else {
        ser_spread_series(document, index);
    }
}

static std::string without_digits(std::string text)
{
    std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
    return text;
}

void ser_replace_copies(Document& document, const ElementRecord& element, const ElementRecord& series, int begin,
                        int end)
{
    if (document.current_part >= 0)
        return;
    const auto is_copy = [&](const ElementRecord& other) {
        return other.kind == element.kind && other.left == element.left && other.top == element.top &&
               other.angle == element.angle &&
               without_digits(doc_content(other)) == without_digits(doc_content(element));
    };
    for (int label = begin; label < std::min(end, static_cast<int>(document.labels.size())); ++label) {
        Elements& elements = document.labels[label].elements;
        if (const auto copy = std::ranges::find_if(elements, is_copy); copy != elements.end())
            copy->kind = series.kind, copy->link_number = series.link_number;
    }
}

// ---- What shows its numbers, too

// The series that an element beside it counts with, and the element as it does
static std::optional<std::pair<ElementRecord, ElementRecord>> find_counting(const Document& document, int label,
                                                                            const ElementRecord& element)
{
    for (const ElementRecord& series : document.labels[label].elements)
        if (ser_is_spread(series) && ser_count_labels(document, series) > 1)
            if (auto counting = ser_count_with(document, series, element))
                return std::pair(series, std::move(*counting));
    return std::nullopt;
}

Elements ser_find_same_numbers(const Document& document, int label)
{
    Elements same;
    std::ranges::copy_if(document.labels[label].elements, std::back_inserter(same), [&](const ElementRecord& element) {
        return find_counting(document, label, element).has_value();
    });
    return same;
}

void ser_count_along(Document& document, int label, const Elements& same)
{
    for (const ElementRecord& element : same) {
        auto found = find_counting(document, label, element);
        if (!found || std::ranges::count(document.labels[label].elements, element) == 0)
            continue;  // another one has taken its place as a copy
        auto& [series, counting] = *found;
        const Places places = find_places(document, series);
        ElementRecord first = ser_find_start(document, series).element;
        counting.link_number = ser_free_link_number(document);
        ser_become_like(document, first, counting);
        ser_replace_copies(document, element, first, places.front(), places.back() + 1);
        lay(document, first, places);
    }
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
    std::set<std::pair<ElementKind, int16_t>> known;
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label) {
        const Elements elements = document.labels[label].elements;
        for (const ElementRecord& element : elements)
            if (ser_is_spread(element) && known.insert({element.kind, element.link_number}).second)
                spread_again(document, element, labels_before);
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
