#include "barcode/series.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <set>
#include <tuple>
#include <utility>

#include "barcode/barcode_element.h"
#include "barcode/series_number.h"
#include "barcode/series_type.h"
#include "doc/help_lines.h"
#include "doc/linked_elements.h"
#include "support/measure.h"
#include "text/text_metrics.h"

// ---- One element

const std::vector<TextList>& ser_text_lists(ElementKind kind)
{
    return kind == ElementKind::month_series ? ser_month_lists() : ser_register_lists();
}

const TextList& ser_text_list(ElementKind kind, int list)
{
    const auto& lists = ser_text_lists(kind);
    return lists[list > 0 && list < static_cast<int>(lists.size()) ? list : 0];
}

std::string ser_build_placeholder(const TextList& list, int alignment)
{
    const std::string& first = list.texts.front();
    return (alignment == series_right ? "" : "|<") + first + (alignment == series_left ? "" : ">|");
}

static std::string number_after(const ElementRecord& series, int labels)
{
    return ser_count_on(series.number(), int64_t{series.series_step} * labels,
                        ser_has_fixed_digits(series.series_type()));
}

static std::string text_after(const ElementRecord& series, int labels)
{
    const int count = series.series_count == endless_series ? endless_series : series.series_count - labels;
    if (count <= 0)
        return {};
    if (series.kind == ElementKind::running_number)
        return series.text_before_number() + number_after(series, labels) + series.text_behind_number();
    const auto& texts = ser_text_list(series.kind, series.series_type()).texts;
    const int index = static_cast<int>(texts.size()) - count;
    return index >= 0 ? texts[index] : std::string();
}

std::string ser_shown_text(const ElementRecord& series)
{
    return series.kind == ElementKind::running_number ? series.text : text_after(series, 0);
}

static int text_width_dots(const ElementRecord& element)
{
    const std::vector<int> advances = text_char_advances(element);
    return std::accumulate(advances.begin(), advances.end(), 0);
}

std::string ser_widest_text(const ElementRecord& series)
{
    const std::vector<std::string>& texts = ser_text_list(series.kind, series.series_type()).texts;
    auto width = [&](const std::string& text) {
        ElementRecord shown = series;
        shown.text = text;
        return text_width_dots(shown);
    };
    return *std::max_element(texts.begin(), texts.end(),
                             [&](const std::string& a, const std::string& b) { return width(a) < width(b); });
}

static void follow_text(ElementRecord& element, const ElementRecord& before, double part)
{
    const double wider = part * (text_width_dots(element) - text_width_dots(before)) / dots_per_unit;
    const double angle = element.angle * std::numbers::pi / 180;
    element.move_to({element.left - static_cast<int>(std::lround(wider * std::cos(angle))),
                     element.top + static_cast<int>(std::lround(wider * std::sin(angle)))});
}

// As the commands put it there. Texts go on from their place the way they are read, barcodes lie in a box.
static bool is_in_middle_of_label(const Document& document, const ElementRecord& number)
{
    const bool is_barcode = ser_symbology(number.series_type()).has_value();
    if (number.angle % 90 != 0 || number.is_arc_text())
        return false;
    const bool upright = number.angle % 180 != 0, goes_back = number.angle == 90 || number.angle == 180;
    constexpr int beyond_last_letter = 2, rounding = 2;  // the box of a text ends there
    const double length = is_barcode ? number.box_width : text_width_dots(number) / dots_per_unit + beyond_last_letter;
    const double middle = (upright ? number.top : number.left) + (goes_back && !is_barcode ? -length : length) / 2;

    const WorkArea& area = document.work_area();
    const SheetFormat& format = document.format;
    const double label = mm_to_px_base * (upright ? format.scaled_label_height() : format.scaled_label_width());
    const double middle_of_area = upright ? area.y + area.height / 2.0 : area.x + area.width / 2.0;
    return std::abs(middle - (area.defined ? middle_of_area : label / 2)) < rounding;
}

// What of a number's growth lies before its place. Numbers begin where the others do, whichever way they read, unless a
// help line holds their middle or end.
static double growth_before(const Document& document, const ElementRecord& number)
{
    // Places are those where texts begin, but mirrored ones end there.
    return number.has_style(style_mirrored) ? 1 : help_line_growth_before(document, number);
}

// A barcode of more digits needs more room for bars of the same width.
static void grow(ElementRecord& element, const ElementRecord& before, double part)
{
    if (element.text.size() == before.text.size() || element.text.empty() || before.text.empty())
        return;
    if (!ser_symbology(element.series_type())) {
        if (!element.is_arc_text())
            follow_text(element, before, part);
        return;
    }
    const auto symbol = bc_element_symbol(element), old_symbol = bc_element_symbol(before);
    if (!symbol || !old_symbol)
        return;
    element.box_width = std::lround(before.box_width * symbol->width / old_symbol->width);
    const int wider = element.box_width - before.box_width;
    const bool ends_there = element.angle == 90 || element.angle == 180, lies = element.angle % 180 == 0;
    const int way = nearest(wider * (ends_there ? 1 - part : part));
    element.move_to({before.left - (lies ? way : 0), before.top - (lies ? 0 : way)});
}

// What stands in the middle of its label does so on each.
static void follow_width(const Document& document, ElementRecord& element, const ElementRecord& before)
{
    grow(element, before, is_in_middle_of_label(document, before) ? 0.5 : growth_before(document, element));
}

static void count_on(ElementRecord& number, int labels)
{
    number.text = text_after(number, labels);
    number.set_number(number_after(number, labels));
}

void ser_advance_element(const Document& document, ElementRecord& element, int labels)
{
    if (!ser_is_spread(element))
        return;
    const bool is_number = element.kind == ElementKind::running_number;
    if (is_number && element.number().empty())
        return;
    if (is_number) {
        const ElementRecord before = element;
        count_on(element, labels);
        follow_width(document, element, before);
    }
    if (element.series_count != endless_series)
        element.series_count = std::max(element.series_count - labels, 0);
    if (element.series_count == 0)
        element.text.clear();
}

// ---- On the sheet

// Groups are numbered on each label.
static void take_group_of(ElementRecord& element, const ElementRecord& other)
{
    element.set_state(state_grouped, other.has_state(state_grouped));
    element.group_number = other.group_number;
}

SeriesStart ser_find_start(const Document& document, const ElementRecord& element)
{
    if (document.current_part < 0)
        for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
            for (const ElementRecord& other : document.labels[label].elements)
                if (ser_is_same_series(element, other))
                    return {label, other};
    return {document.current_label, element};
}

static void take_number_of(ElementRecord& element, const ElementRecord& other)
{
    element.set_number(other.number()), element.series_count = other.series_count;
    if (!element.number().empty())
        element.text = text_after(element, 0);
}

// The room must also do when the numbers leave the middle of the label.
ElementRecord ser_widest_number(const Document& document, const ElementRecord& element)
{
    ElementRecord widest = element;
    take_number_of(widest, ser_find_start(document, element).element);
    ElementRecord last = widest;
    if (!last.number().empty())
        count_on(last, last.series_count - 1);
    if (last.text.size() > widest.text.size())
        widest = std::move(last);
    grow(widest, element, growth_before(document, element));
    return widest;
}

static void become_like(const Document& document, ElementRecord& copy, const ElementRecord& element)
{
    ElementRecord changed = element;
    take_number_of(changed, copy);
    follow_width(document, changed, element);
    take_group_of(changed, copy);
    copy = std::move(changed);
}

static const ElementRecord* find_of_series(const Elements& elements, const ElementRecord& series)
{
    const auto found =
        std::ranges::find_if(elements, [&](const ElementRecord& other) { return ser_is_same_series(series, other); });
    return found == elements.end() ? nullptr : &*found;
}

static bool is_alike(ElementRecord element, const ElementRecord& other)  // but for the group: each label has its own
{
    take_group_of(element, other);
    element.group_dx = other.group_dx, element.group_dy = other.group_dy;
    element.group_ref = other.group_ref;
    return element == other;
}

static bool has_changed(const LabelPosition& before, const ElementRecord& element)
{
    const ElementRecord* old = find_of_series(before.elements, element);
    return old && !is_alike(*old, element);
}

static void follow(const Document& before, Document& document, int changed_label, const ElementRecord& element)
{
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
        for (ElementRecord& copy : document.labels[label].elements)
            if (label != changed_label && ser_is_same_series(element, copy) &&
                find_of_series(before.labels[label].elements, copy) && !has_changed(before.labels[label], copy))
                become_like(document, copy, element);
}

static bool says_the_same(const ElementRecord& a, const ElementRecord& b)
{
    return std::tie(a.kind, a.text, a.source) == std::tie(b.kind, b.text, b.source);
}

// What stands beside a series is one thing for the user, too, as long as it is alike on its labels. Other words are
// meant for one of them.
static void follow_company(const Document& before, Document& document)
{
    const Elements &old = before.elements(), &now = document.elements();
    if (document.current_label != before.current_label || old.size() != now.size() ||
        std::ranges::none_of(old, ser_is_spread))
        return;
    std::vector<size_t> changed;
    for (size_t i = 0; i < old.size(); ++i)
        if (!ser_is_spread(old[i]) && says_the_same(old[i], now[i]) && !is_alike(old[i], now[i]))
            changed.push_back(i);
    for (LabelPosition& label : document.labels) {
        if (changed.empty() || &label.elements == &now || std::ranges::none_of(label.elements, ser_is_spread))
            continue;
        for (ElementRecord& copy : label.elements) {
            const auto same = std::ranges::find_if(changed, [&](size_t i) { return is_alike(copy, old[i]); });
            if (same == changed.end())
                continue;
            const ElementRecord before_it = std::exchange(copy, now[*same]);
            take_group_of(copy, before_it);
        }
    }
}

static bool has_series(const LabelPosition& label) { return std::ranges::any_of(label.elements, ser_is_spread); }

// Who deletes all that stands on a label begins anew: its series is gone everywhere, and what stood beside it goes,
// too.
static void follow_emptying(const Document& before, Document& document)
{
    const Elements& old = before.elements();
    if (document.current_label != before.current_label || !document.elements().empty() ||
        std::ranges::none_of(old, ser_is_spread) || std::ranges::any_of(document.labels, has_series))
        return;
    for (size_t label = 0; label < document.labels.size(); ++label) {
        if (!has_series(before.labels[label]))
            continue;
        Elements& elements = document.labels[label].elements;
        for (int i = static_cast<int>(elements.size()) - 1; i >= 0; --i)
            if (std::ranges::any_of(old, [&](const ElementRecord& element) { return is_alike(element, elements[i]); }))
                doc_remove_element(elements, i);
    }
}

void ser_follow_change(const Document& before, Document& document)
{
    if (document.current_part >= 0 || document.labels.size() != before.labels.size())
        return;
    follow_emptying(before, document);
    follow_company(before, document);
    std::vector<int> labels(document.labels.size());
    std::iota(labels.begin(), labels.end(), 0);
    std::swap(labels.front(), labels[document.current_label]);
    std::set<std::pair<ElementKind, int16_t>> done;
    for (const int label : labels)
        for (const ElementRecord& element : document.labels[label].elements)
            if (ser_is_spread(element) && has_changed(before.labels[label], element) &&
                done.insert({element.kind, element.link_number}).second)
                follow(before, document, label, element);
}

// A series and what stands beside it. Other series go on by themselves, and the catalogue's mark is for one label
// alone.
static Elements with_company(Elements elements, const ElementRecord& series)
{
    for (int i = static_cast<int>(elements.size()) - 1; i >= 0; --i)
        if (elements[i].kind == ElementKind::memo ||
            (ser_is_spread(elements[i]) && !ser_is_same_series(series, elements[i])))
            doc_remove_element(elements, i);
    return elements;
}

// What went along with a series leaves the labels with it, unless it also stands where that has never been.
static bool goes_with_series(const Document& document, const Elements& on_first, const ElementRecord& series)
{
    Elements company = on_first;
    std::erase_if(company, [&](const ElementRecord& element) { return ser_is_same_series(series, element); });
    return !company.empty() && std::ranges::none_of(document.labels, [&](const LabelPosition& label) {
        return std::ranges::equal(with_company(label.elements, series), company, is_alike);
    });
}

static void spread(Document& document, const SeriesStart& start, const std::set<int>& left_out)
{
    const ElementRecord& first = start.element;
    if (document.current_part >= 0 || !ser_is_spread(first) || first.series_count < 1)
        return;  // parts of a label do not repeat
    const auto is_same = [&](const ElementRecord& element) { return ser_is_same_series(first, element); };
    const auto is_counterpart = [&](const ElementRecord& a, const ElementRecord& b) {
        return is_alike(a, b) || (is_same(a) && is_same(b));
    };
    const Elements on_first = with_company(document.labels[start.label].elements, first);
    const bool takes_company_away = goes_with_series(document, on_first, first);
    bool has_company = false;  // on the labels that it has reached before
    const int labels = static_cast<int>(document.labels.size());
    for (int label = 0; label < labels; ++label) {
        Elements& elements = document.labels[label].elements;
        const int ahead = label - start.label;
        const bool is_reached = ahead >= 0 && ahead < first.series_count;
        if (is_reached && has_company && elements.empty() && !left_out.contains(label))
            elements = on_first;
        const auto old = std::ranges::find_if(elements, is_same);
        if (!is_reached) {
            if (old == elements.end())
                continue;
            const Elements with_it = with_company(elements, first);
            if (takes_company_away && with_it.size() == elements.size() &&
                std::ranges::equal(with_it, on_first, is_counterpart))
                elements.clear();
            else
                doc_remove_element(elements, static_cast<int>(old - elements.begin()));
            continue;
        }
        ElementRecord next = first;
        ser_advance_element(document, next, ahead);
        take_group_of(next, old != elements.end() ? *old : ElementRecord());
        if (old != elements.end()) {
            *old = std::move(next);
            has_company = ahead > 0 && on_first.size() > 1 &&
                          std::ranges::equal(with_company(elements, first), on_first, is_counterpart);
        } else if (static_cast<int>(elements.size()) < document.capacity() && !left_out.contains(label)) {
            elements.push_back(std::move(next));
        }
    }
}

void ser_spread_series(Document& document, int index)
{
    spread(document, {document.current_label, document.elements()[index]}, {});
}

// Of the first labels those that the series reached and that hold it no longer. Where it stands alone, like that of a
// single label from its file, it stays so.
static std::set<int> emptied_labels(const Document& document, const SeriesStart& start, size_t labels)
{
    const int end = std::min(static_cast<int>(labels), start.label + start.element.series_count);
    std::set<int> emptied;
    for (int label = start.label; label < end; ++label)
        if (std::ranges::none_of(document.labels[label].elements, [&](const ElementRecord& element) {
                return ser_is_same_series(start.element, element);
            }))
            emptied.insert(label);
    const bool stands_alone = !emptied.empty() && static_cast<int>(emptied.size()) == end - start.label - 1;
    for (int label = end; stands_alone && label < static_cast<int>(document.labels.size()); ++label)
        emptied.insert(label);
    return emptied;
}

void ser_spread_changed_series(Document& document, const SeriesStart& start)
{
    spread(document, start, emptied_labels(document, ser_find_start(document, start.element), document.labels.size()));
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
    std::set<int> left_out;  // labels without the original
    if (has_original(document, copy)) {
        start = ser_find_start(document, copy);
        left_out = emptied_labels(document, start, document.labels.size());
        become_like(document, start.element, copy);
    }
    start.element.link_number = copy.link_number = ser_free_link_number(document);
    spread(document, start, left_out);
}

void ser_spread_all(Document& document, size_t labels_before)
{
    labels_before = std::min(labels_before, document.labels.size());
    std::set<std::pair<ElementKind, int16_t>> known;
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label) {
        const Elements elements = document.labels[label].elements;
        for (const ElementRecord& element : elements)
            if (ser_is_spread(element) && known.insert({element.kind, element.link_number}).second)
                spread(document, {label, element}, emptied_labels(document, {label, element}, labels_before));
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
