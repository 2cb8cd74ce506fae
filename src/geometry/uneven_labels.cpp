#include "geometry/uneven_labels.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <ranges>
#include <string>
#include <utility>

#include "barcode/series.h"
#include "doc/linked_elements.h"
#include "doc/series_company.h"
#include "geometry/counterparts.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/groups.h"
#include "geometry/making_room.h"
#include "geometry/orientation.h"
#include "geometry/run_together.h"
#include "text/text_look.h"

static bool has_series(const Elements& elements)
{
    return std::ranges::any_of(elements, [](const ElementRecord& e) { return ser_is_spread(e) && e.series_count > 0; });
}

static Elements without(Elements elements, const Elements& others)
{
    std::erase_if(elements, std::bind_front(ser_stands_among, std::cref(others)));
    return elements;
}

static void add_new(Elements& all, const Elements& elements)
{
    for (const ElementRecord& element : elements)
        if (!ser_stands_among(all, element))
            all.push_back(element);
}

static Elements find_common(const Document& sheet, const std::set<int>& labels)
{
    Elements common = ser_without_series(sheet.labels[*labels.begin()].elements);
    for (const int label : labels)
        std::erase_if(common, std::not_fn(std::bind_front(ser_stands_among, std::cref(sheet.labels[label].elements))));
    return common;
}

static std::vector<std::set<int>> find_groups(const Document& sheet)
{
    std::vector<std::set<int>> groups;
    std::vector<Elements> contents;  // of each
    std::set<int> all;
    for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label) {
        const Elements& elements = sheet.labels[label].elements;
        if (!has_series(elements))
            continue;
        auto known = std::ranges::find_if(contents, std::bind_front(ser_share_series, std::cref(elements)));
        if (known == contents.end())
            known = contents.insert(known, Elements()), groups.emplace_back();
        add_new(*known, elements);
        groups[known - contents.begin()].insert(label);
        all.insert(label);
    }
    const bool is_one_lettering = std::ranges::any_of(contents, [&](const Elements& most) {
        const Elements common = find_common(sheet, groups[&most - contents.data()]);
        return std::ranges::all_of(contents, [&](const Elements& other) {
            return without(ser_without_series(other), most).empty() && without(common, other).empty();
        });
    });
    return is_one_lettering ? std::vector{all} : groups;
}

static bool run_together(const Document& sheet, const ElementRecord& a, const ElementRecord& b)
{
    return geo_run_together({sheet, geo_unit_view(sheet)}, a, b);
}

static std::vector<Standing> find_standing(const Document& sheet, const std::set<int>& labels)
{
    std::vector<Standing> all;
    for (const int label : labels)
        for (const ElementRecord& element : ser_without_series(sheet.labels[label].elements)) {
            auto known =
                std::ranges::find_if(all, std::bind_front(ser_is_alike, std::cref(element)), &Standing::element);
            if (known == all.end())
                known = all.insert(known, {element, {}});
            known->labels.insert(label);
        }
    return all;
}

static Elements elements_of(const std::vector<Standing>& standing)
{
    Elements elements;
    std::ranges::transform(standing, std::back_inserter(elements), &Standing::element);
    return elements;
}

static UnevenLabels find_uneven_among(const Document& sheet, const std::set<int>& labels)
{
    const int first = *labels.begin();
    // Of two labels it is the second's: the first, where a series is designed, may have been changed since.
    const auto is_usual = [&](const Standing& one) {
        return one.labels.size() * 2 + !one.labels.contains(first) > labels.size();
    };
    // Names stand in frames and on pictures, not in their place.
    const auto is_read = [](const ElementRecord& element) { return element.has_font() || element.is_barcode(); };
    const auto count_rivals = [&](const std::vector<Standing>& others, const Standing& one) {  // there on other labels
        return std::ranges::count_if(others, [&](const Standing& other) {
            return std::ranges::none_of(one.labels, [&](int label) { return other.labels.contains(label); }) &&
                   is_read(one.element) == is_read(other.element) && run_together(sheet, one.element, other.element);
        });
    };
    const auto has_rival = [&](const std::vector<Standing>& others, const Standing& one) {
        return count_rivals(others, one) > 0;
    };
    std::vector<Standing> all = find_standing(sheet, labels);
    std::vector<Standing> most_have, few_have;
    std::ranges::partition_copy(all, std::back_inserter(most_have), std::back_inserter(few_have), is_usual);
    // Prices may have been typed over the blank to fill in that most labels have.
    const auto is_filled_in = [&](const Standing& blank) { return count_rivals(few_have, blank) > 2; };
    std::vector<Standing> blanks;
    std::ranges::copy_if(most_have, std::back_inserter(blanks), is_filled_in);
    std::erase_if(most_have, is_filled_in);
    // Where labels are lettered one by one, each has its own in one place. Else all of that was added later.
    std::erase_if(few_have, std::bind_front(has_rival, std::cref(most_have)));
    if (std::ranges::none_of(few_have, std::bind_front(has_rival, std::cref(few_have))))
        few_have.clear();
    few_have.insert(few_have.end(), blanks.begin(), blanks.end());
    const Elements usual = elements_of(most_have), own = elements_of(few_have);
    Elements model_and_others, missing;
    int model = first;

    Document compared = sheet;
    for (const int label : labels)
        std::erase_if(compared.labels[label].elements, std::bind_front(ser_stands_among, std::cref(own)));
    const auto companies = ser_find_companies(compared, [&](int label) { return labels.contains(label); });
    for (const auto& [elements, alike] : companies) {
        const Elements more = without(elements, usual), less = without(usual, elements);
        const bool is_only_other = companies.size() == 2 && alike.size() == 1 && !more.empty();
        const bool is_model = (is_only_other || alike == std::vector{first}) && !less.empty();
        if (is_model)
            model = alike.front();
        if (is_model || less.empty() || more.empty()) {
            add_new(is_model ? model_and_others : missing, more);
            add_new(is_model ? model_and_others : missing, less);
        }
    }
    // All become like the model, also those that have something else in the place of what it lacks.
    std::erase_if(most_have, [&](const Standing& one) { return !ser_stands_among(model_and_others, one.element); });
    for (const Standing& one : all)
        if (has_rival(most_have, one))
            model_and_others.push_back(one.element);
    const bool have_only_moved = std::ranges::all_of(model_and_others, [&](const ElementRecord& one) {
        return std::ranges::any_of(model_and_others, [&](const ElementRecord& other) {
            return !ser_is_alike(one, other) && geo_has_only_moved(one, other);
        });
    });
    if (!own.empty() && have_only_moved) {  // to make room for a text of its own
        std::erase_if(all, [&](const Standing& one) { return ser_stands_among(model_and_others, one.element); });
        model_and_others.clear();
    }
    std::erase_if(all, [&, filled_in = elements_of(blanks)](const Standing& one) {
        return one.labels.size() == labels.size() || ser_stands_among(filled_in, one.element);
    });
    const auto with_labels = [&](const Elements& noted) {
        std::vector<Standing> uneven;
        std::ranges::copy_if(all, std::back_inserter(uneven), std::bind_front(ser_stands_among, std::cref(noted)),
                             &Standing::element);
        return uneven;
    };
    return {labels,
            with_labels(missing),
            with_labels(without(without(elements_of(all), missing), model_and_others)),
            model,
            with_labels(model_and_others),
            {}};
}

namespace {
struct ChangedLabel {
    int label;
    std::set<int> kind;  // it and those that it was like

    auto operator<=>(const ChangedLabel&) const = default;
};
}  // namespace

// What all labels of an edition but one have alike, with what its copy has become on that one. There it may have moved
// as well, to make room for a text of its own, but that alone is no change. Where several have changed, each may be the
// only one of its kind, which are the labels that have another line alike. Of two that are different among many, one
// may be meant so since long, and the other for all. Where nothing is left of several lines that only this edition has,
// the card has become another person's.
static std::map<ChangedLabel, Elements> find_changed_copies(const Document& sheet, const std::set<int>& labels)
{
    const std::vector<Standing> standing = find_standing(sheet, labels);
    std::map<ChangedLabel, Elements> changed;
    for (const auto& [usual, with] : standing) {
        std::map<int, const ElementRecord*> others;
        std::vector<std::set<int>> kinds = {with};
        for (const int label : labels) {
            const Elements& there = sheet.labels[label].elements;
            const int copy = with.contains(label) ? -1 : doc_find_origin(usual.origin, there);
            if (copy >= 0 && there[copy].edition == usual.edition)
                others[label] = &there[copy], kinds[0].insert(label);
        }
        std::ranges::transform(standing, std::back_inserter(kinds), &Standing::labels);
        std::map<ChangedLabel, const ElementRecord*> copies;
        const bool are_two_of_many = others.size() == 2 && with.size() >= 3 * others.size() &&
                                     !ser_is_alike(*others.begin()->second, *others.rbegin()->second);
        for (const auto& [other, copy] : others) {
            if (are_two_of_many && !geo_has_only_moved(*copy, usual)) {
                std::set<int> kind = with;
                kind.insert(other);
                copies[{other, kind}] = copy;
                continue;
            }
            const auto kind = std::ranges::find_if(kinds, [&](const std::set<int>& one) {
                return one.size() > 2 && one.contains(other) && std::ranges::includes(kinds[0], one) &&
                       std::ranges::count_if(one, [&](int label) { return others.contains(label); }) == 1;
            });
            if (kind != kinds.end() && !geo_has_only_moved(*copy, usual))
                copies[{other, *kind}] = copy;
        }
        if (copies.size() == others.size())
            for (const auto& [one, copy] : copies) {
                Elements& both = changed[one];
                both.insert(both.end(), {usual, *copy});
            }
    }
    std::erase_if(changed, [&](const auto& one) {
        const std::set<int>& kind = one.first.kind;
        return kind != labels && one.second.size() > 2 && !std::ranges::count(standing, kind, &Standing::labels);
    });
    return changed;
}

static bool have_copies_of_one(const Document& sheet, const std::set<int>& labels)
{
    return std::ranges::any_of(find_common(sheet, labels), [&](const ElementRecord& common) {
        return std::ranges::all_of(
            labels, [&](int label) { return doc_find_origin(common.origin, sheet.labels[label].elements) >= 0; });
    });
}

// Without a series labels are often different on purpose, unless a single one is, or a single one where all, or all of
// its kind, have copies of the same. What a single one has more was added to it later if all were copied.
static std::vector<UnevenLabels> find_single_others(const Document& sheet, const std::set<int>& filled)
{
    const auto companies = ser_find_companies(sheet, [&](int label) { return filled.contains(label); });
    std::vector<UnevenLabels> uneven;
    if (companies.size() == 2 && filled.size() >= 3 &&
        std::ranges::any_of(companies, [](const SeriesCompany& one) { return one.labels.size() == 1; })) {
        UnevenLabels& other = uneven.emplace_back(find_uneven_among(sheet, filled));
        const std::vector<Standing>& added = other.missing_elsewhere;
        if (!other.has_model() && !added.empty() && added[0].labels.size() == 1 && have_copies_of_one(sheet, filled))
            other.model = *added[0].labels.begin(), other.model_and_others = added;
    } else if (companies.size() > 2 && filled.size() >= 4)
        for (const auto& [one, changed] : find_changed_copies(sheet, filled)) {
            Document compared = sheet;
            for (LabelPosition& position : compared.labels)
                std::erase_if(position.elements, std::not_fn(std::bind_front(ser_stands_among, std::cref(changed))));
            uneven.push_back(find_uneven_among(compared, one.kind));
        }
    for (UnevenLabels& one : uneven)
        one.missing_elsewhere.clear(), one.on_some.clear();
    return uneven;
}

// By the label that has them. Letters are often smaller for a long name alone, which is no change.
static std::map<int, std::vector<ChangedLook>> find_changed_looks(const Document& sheet, const std::set<int>& labels)
{
    std::map<int, std::vector<ChangedLook>> changed;
    if (labels.size() < 4)
        return changed;
    const Elements first = ser_without_series(sheet.labels[*labels.begin()].elements);
    std::vector<std::map<int, const ElementRecord*>> texts_there(first.size());  // by label
    for (const int label : labels) {
        const Elements& elements = sheet.labels[label].elements;
        const std::vector<int> there = geo_find_counterparts({sheet, geo_unit_view(sheet)}, first, elements);
        for (size_t i = 0; i < first.size(); ++i)
            if (there[i] >= 0 && elements[there[i]].is_text())
                texts_there[i][label] = &elements[there[i]];
    }
    for (std::map<int, const ElementRecord*>& texts : texts_there) {
        if (texts.size() < labels.size())
            continue;
        std::vector<int> heights;
        for (const auto& [label, text] : texts)
            heights.push_back(text->letter_height());
        std::ranges::nth_element(heights, heights.begin() + 1);  // the larger, the lower
        const int usual_height = heights[1];
        std::vector<Standing> looks;
        for (const auto& [label, text] : texts) {
            ElementRecord look = text_in_look_of(*text, {});
            look.set_letter_height(std::min(look.letter_height(), usual_height));
            auto known = std::ranges::find(looks, look, &Standing::element);
            if (known == looks.end())
                known = looks.insert(known, {look, {}});
            known->labels.insert(label);
        }
        std::ranges::sort(looks, {}, [](const Standing& one) { return one.labels.size(); });
        if (looks.size() != 2 || looks[0].labels.size() > 1)
            continue;
        const int model = *looks[0].labels.begin();
        const ElementRecord& text = *texts[model];
        ElementRecord as_others = text_in_look_of(looks[1].element, text);
        as_others.set_letter_height(std::max(text.letter_height(), usual_height));
        texts.erase(model);
        const std::string& words = texts.begin()->second->text;
        if (std::ranges::any_of(texts, [&](const auto& other) { return other.second->text != words; }))
            changed[model].push_back({text, as_others});
    }
    return changed;
}

static void add_changed_looks(const Document& sheet, const std::set<int>& labels, std::vector<UnevenLabels>& uneven)
{
    const auto is_told = [&](const ChangedLook& look) {
        return std::ranges::any_of(uneven, [&](const UnevenLabels& one) {
            return ser_stands_among(elements_of(one.model_and_others), look.text);
        });
    };
    for (auto& [model, looks] : find_changed_looks(sheet, labels)) {
        std::erase_if(looks, is_told);
        if (looks.empty())
            continue;
        auto same = std::ranges::find_if(uneven, [&](const UnevenLabels& one) {
            return one.model == model && one.labels == labels && !one.model_and_others.empty();
        });
        if (same == uneven.end())
            same = uneven.insert(same, {labels, {}, {}, model, {}, {}});
        same->looks = std::move(looks);
    }
}

// Of copies that are one drawing in several colours, as the parts of a series, those that say something else on a
// single label
static std::vector<UnevenLabels> find_changed_words(const Document& sheet)
{
    std::map<std::pair<int, int>, std::map<int, const ElementRecord*>> copies;  // by origin and edition, there by label
    for (int label = 0; label < std::ssize(sheet.labels); ++label)
        for (const ElementRecord& element : sheet.labels[label].elements)
            if (element.origin != 0 && element.has_font() && !ser_is_spread(element))
                copies[{element.origin, element.edition}][label] = &element;
    std::vector<UnevenLabels> uneven;
    for (auto& [origin, texts] : copies) {
        std::map<std::string, std::set<int>> words;
        for (const auto& [label, text] : texts)
            words[text->text].insert(label);
        if (words.size() != 2 || texts.size() < 4)
            continue;
        const auto& [one, others] = std::ranges::minmax(std::views::values(words), {}, &std::set<int>::size);
        if (one.size() != 1)
            continue;
        const int model = *one.begin();
        const ElementRecord &changed = *texts[model], &usual = *texts[*others.begin()];
        const auto is_usual = [&](int label) { return ser_is_alike(usual, *texts[label]); };
        const auto is_usual_but_for_colors = [&](int label) {
            return ser_is_alike(ser_in_colors_of(usual, *texts[label]), *texts[label]);
        };
        if (std::ranges::all_of(others, is_usual) || !std::ranges::all_of(others, is_usual_but_for_colors))
            continue;
        std::set<int> labels = others;
        labels.insert(model);
        auto same = std::ranges::find_if(
            uneven, [&](const UnevenLabels& known) { return known.model == model && known.labels == labels; });
        if (same == uneven.end())
            same = uneven.insert(same, {labels, {}, {}, model, {}, {}, true});
        same->model_and_others.insert(same->model_and_others.end(), {{changed, one}, {usual, others}});
        std::ranges::stable_sort(same->model_and_others, {}, [](const Standing& told) { return *told.labels.begin(); });
    }
    return uneven;
}

std::vector<UnevenLabels> geo_find_uneven(const Document& all)
{
    std::vector<UnevenLabels> uneven = find_changed_words(all);
    Document sheet = all;  // but for these
    for (const UnevenLabels& words : uneven)
        for (const Standing& told : words.model_and_others)
            for (const int label : told.labels)
                std::erase_if(sheet.labels[label].elements,
                              [&](const ElementRecord& element) { return element.origin == told.element.origin; });
    std::vector<std::set<int>> groups = find_groups(sheet);
    for (const std::set<int>& labels : groups)
        uneven.push_back(find_uneven_among(sheet, labels));
    if (groups.empty()) {
        std::set<int> filled;
        for (int label = 0; label < static_cast<int>(sheet.labels.size()); ++label)
            if (!sheet.labels[label].elements.empty())
                filled.insert(label);
        std::ranges::move(find_single_others(sheet, filled), std::back_inserter(uneven));
        groups.push_back(filled);
    }
    for (const std::set<int>& labels : groups)
        add_changed_looks(sheet, labels, uneven);
    return uneven;
}

// From one label to the others, where it takes the place of what goes. What else they have there stays.
static void bring(Document& sheet, const std::set<int>& labels, int source, const Elements& come, const Elements& go)
{
    const Elements there = ser_without_memo(sheet.labels[source].elements);
    for (const int label : labels) {
        Elements& elements = sheet.labels[label].elements;
        const Elements before = elements;
        const Elements stays = without(without(ser_without_series(elements), go), there);
        bool needs_room = false;
        Elements more = without(come, elements);
        const auto lies_on = [&](const ElementRecord& a) {
            return std::bind_front(run_together, std::cref(sheet), std::cref(a));
        };
        for (ElementRecord& old : elements) {
            const int copy = doc_find_origin(old.origin, more);
            const auto next = copy >= 0 ? more.begin() + copy : std::ranges::find_if(more, lies_on(old));
            if (next != more.end() && ser_stands_among(go, old)) {
                ser_take_group_of(*next, old);
                if (!stays.empty() && next->is_text() && !geo_has_only_moved(old, *next)) {  // beside its own texts
                    geo_move_element(*next, old.left - next->left, old.top - next->top);
                    needs_room = true;
                }
                old = std::move(*next);
                more.erase(next);
            }
        }
        if (needs_room) {  // for larger letters
            Document now = sheet;
            now.current_label = label, now.current_part = -1;
            Document placed = now;
            placed.elements() = before;
            geo_keep_lines_apart(placed, now, geo_unit_view(now));
            elements = now.elements();
        }
        doc_remove_elements(elements, std::bind_front(ser_stands_among, std::cref(go)));
        const Elements own = without(ser_without_series(elements), there);
        for (ElementRecord& number : elements)  // it may have made room on the label of what comes
            if (const ElementRecord* source = ser_is_spread(number) ? ser_find_in(there, number) : nullptr;
                source && !more.empty() && own.empty())
                number.runs_upright() ? number.left = source->left : number.top = source->top;
        std::erase_if(more, [&](const ElementRecord& one) { return std::ranges::any_of(own, lies_on(one)); });
        Elements copies = there;  // their order tells what lies below what
        doc_remove_elements(copies, [&](const ElementRecord& copy) {
            return !ser_is_spread(copy) && !ser_stands_among(more, copy) && !ser_stands_among(elements, copy);
        });
        geo_merge_copies(elements, copies, Likes::kept);
    }
}

static void bring_words(Document& sheet, const UnevenLabels& uneven)
{
    for (const auto& [changed, labels] : uneven.model_and_others) {
        if (!labels.contains(uneven.model))
            continue;
        for (const int label : uneven.labels) {
            Elements& elements = sheet.labels[label].elements;
            ElementRecord& copy = elements[doc_find_origin(changed.origin, elements)];
            const ElementRecord before = std::exchange(copy, ser_in_colors_of(changed, copy));
            ser_take_group_of(copy, before);
        }
    }
}

void geo_make_even(Document& sheet, const UnevenLabels& uneven)
{
    if (uneven.keep_colors)
        return bring_words(sheet, uneven);
    Elements come, go;
    for (const auto& [element, labels] : uneven.model_and_others)
        (labels.contains(uneven.model) ? come : go).push_back(element);
    if (!uneven.model_and_others.empty())
        return bring(sheet, uneven.labels, uneven.model, come, go);
    std::map<int, Elements> sources;
    for (const auto& [element, labels] : uneven.missing_elsewhere)
        sources[*labels.begin()].push_back(element);
    for (const auto& [source, elements] : sources)
        bring(sheet, uneven.labels, source, elements, {});
}
