#include "geometry/series_following.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <set>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "barcode/barcode_request.h"
#include "barcode/series.h"
#include "doc/linked_elements.h"
#include "doc/series_company.h"
#include "geometry/groups.h"
#include "geometry/making_room.h"
#include "geometry/orientation.h"

static bool has_changed(const LabelPosition& before, const ElementRecord& element)
{
    const ElementRecord* old = ser_find_in(before.elements, element);
    return old && !ser_is_alike(*old, element);
}

// Whatever its font, its bars or its form
static std::string words_of(const ElementRecord& element)
{
    if (element.kind == ElementKind::barcode)
        return bc_request_of(element).text + element.addon();
    return element.kind == ElementKind::pdf417 ? element.memo : element.text + element.source;
}

// Names that differ on the labels stay in line with the one that has made room here.
static void move_names_along(Elements& label, const Elements& old, const Elements& now,
                             const std::vector<size_t>& changed)
{
    const auto line_of = [](const ElementRecord& text) {
        return std::tuple(text.angle, text.letter_height(), text.runs_upright() ? text.left : text.top);
    };
    for (ElementRecord& name : label) {
        const auto moved = std::ranges::find_if(changed, [&](size_t i) {
            return old[i].is_plain_text() && line_of(old[i]) == line_of(name) &&
                   old[i].letter_height() == now[i].letter_height() && !ser_stands_among(label, now[i]);
        });
        if (moved != changed.end() && name.is_plain_text() && !ser_is_spread(name) && !ser_stands_among(now, name))
            name.move_to(
                {name.left + now[*moved].left - old[*moved].left, name.top + now[*moved].top - old[*moved].top});
    }
}

// Another series that was split off or copied from this one goes on looking like it, with its own words and numbers.
static ElementRecord in_look_of(const Document& document, const ElementRecord& series, const ElementRecord& other)
{
    ElementRecord changed = series;
    changed.text = other.text, changed.link_number = other.link_number;
    changed.series_count = other.series_count, changed.series_step = other.series_step;
    changed.set_texts_beside_number(other.text_before_number(), other.text_behind_number());
    changed.set_number(other.number());
    ser_follow_width(document, changed, series);
    ser_take_group_of(changed, other);
    return changed;
}

// Labels of other series follow where they have copies of all that has changed: else half of them would be moved. Other
// words are meant for one label.
static void follow_elsewhere(Document& document, const Elements& old, const Elements& now)
{
    struct Version {
        const ElementRecord &before, &now;
    };
    std::vector<Version> changed;
    for (const ElementRecord& before : old) {
        const int place = doc_find_origin(before.origin, now);
        if (place < 0 || words_of(before) != words_of(now[place]) ||
            ser_is_spread(before) != ser_is_spread(now[place]) || before.link_number != now[place].link_number)
            return;
        if (!ser_is_alike(before, now[place]))
            changed.push_back({before, now[place]});
    }
    for (LabelPosition& label : document.labels) {
        const auto find_copy = [&](const Version& element) {
            return doc_find_origin(element.before.origin, label.elements);
        };
        const auto followed = [&](const Version& element, const ElementRecord& look) {
            const ElementRecord& copy = label.elements[find_copy(element)];
            const bool is_recolored = ser_in_colors_of(element.now, element.before) != element.now;
            ElementRecord changed_copy = is_recolored ? look : ser_in_colors_of(look, copy);
            if (ser_is_spread(copy))
                return in_look_of(document, changed_copy, copy);
            ser_take_group_of(changed_copy, copy);
            return changed_copy;
        };
        const auto is_copied = [&](const Version& element) {
            return find_copy(element) >= 0 && followed(element, element.before) == label.elements[find_copy(element)];
        };
        if (&label.elements == &now || !ser_has_series(label) || ser_share_series(label.elements, old) ||
            !std::ranges::all_of(changed, is_copied))
            continue;
        for (const Version& element : changed)
            label.elements[find_copy(element)] = followed(element, element.now);
    }
}

namespace {
// What a change did on the open label, by the places of its elements
struct Changed {
    const Elements &old, &now;
    std::vector<size_t> beside;   // what stands beside the series and is meant for all of its labels
    std::vector<size_t> letters;  // texts for whose new letters others may have made room

    bool has_only_moved(size_t i) const { return geo_has_only_moved(old[i], now[i]); }
    // What made room only does so where all letters come that need it.
    bool moves_on(const Elements& label) const
    {
        return std::ranges::all_of(letters, [&](size_t i) {
            return ser_is_spread(now[i]) ? ser_find_in(label, now[i]) != nullptr
                                         : std::ranges::count(beside, i) && ser_stands_among(label, old[i]);
        });
    }
};
}  // namespace

// Other words are meant for one label, and so are new elements, which come behind the others. What is still there has
// only changed its order, or its duplicate is gone elsewhere.
static Changed find_changed(const Document& before, const Document& document, bool with_other_words = false)
{
    Changed changed = {before.elements(), document.elements(), {}, {}};
    const Elements &old = changed.old, &now = changed.now;
    for (size_t i = 0; i < now.size(); ++i) {
        const bool is_new = i >= old.size();
        if (!is_new && !ser_is_spread(old[i]) && !ser_is_spread(now[i]) && !ser_is_alike(old[i], now[i]) &&
            (with_other_words || words_of(old[i]) == words_of(now[i])) && !ser_stands_among(now, old[i]))
            changed.beside.push_back(i);
        if (now[i].is_text() && (is_new || (old[i].angle == now[i].angle && !changed.has_only_moved(i))))
            changed.letters.push_back(i);
    }
    return changed;
}

static void make_own_room(const Document& before, Document& document, int label)
{
    Document placed = before, now = document;
    placed.current_label = now.current_label = label;
    geo_keep_lines_apart(placed, now, geo_unit_view(now));
    document.labels[label].elements = std::move(now.elements());
}

// What stands beside a series is one thing for the user, too, as long as it is alike on its labels, also when it
// becomes one of another kind: a text in a form, a part of a picture. Where it has made room for what only its label
// has, it takes the new look there.
static void follow_company(const Document& before, Document& document, const Changed& changed)
{
    const auto& [old, now, beside, letters] = changed;
    if (document.current_label != before.current_label || old.size() > now.size() ||
        std::ranges::none_of(old, ser_is_spread))
        return;
    follow_elsewhere(document, old, now);
    const bool made_room =
        !letters.empty() && std::ranges::any_of(beside, [&](size_t i) { return changed.has_only_moved(i); });
    for (int label = 0; label < std::ssize(document.labels); ++label) {
        Elements& elements = document.labels[label].elements;
        if (beside.empty() || &elements == &now || !ser_share_series(elements, old))
            continue;
        std::vector<size_t> coming = beside;
        if (!changed.moves_on(elements))
            std::erase_if(coming, [&](size_t i) { return changed.has_only_moved(i); });
        bool has_changed = false;
        for (ElementRecord& copy : elements) {
            const auto same = std::ranges::find_if(coming, [&](size_t i) {
                return ser_is_alike(copy, old[i]) || (copy.origin != 0 && copy.origin == old[i].origin &&
                                                      !changed.has_only_moved(i) && geo_has_only_moved(copy, old[i]));
            });
            if (same == coming.end())
                continue;
            const ElementRecord before_it = std::exchange(copy, now[*same]);
            geo_move_element(copy, before_it.left - old[*same].left, before_it.top - old[*same].top);
            ser_take_group_of(copy, before_it);
            has_changed = true;
        }
        if (!has_changed)
            continue;
        move_names_along(elements, old, now, coming);
        if (made_room && !std::ranges::all_of(elements, [&](const ElementRecord& element) {
                return ser_is_spread(element) || ser_stands_among(now, element);
            }))
            make_own_room(before, document, label);
    }
}

static void follow(const Document& before, Document& document, int changed_label, const ElementRecord& element,
                   const Changed& changed)
{
    const ElementRecord* old = ser_find_in(before.labels[changed_label].elements, element);
    const bool has_only_moved = has_changed(before.labels[changed_label], element) && geo_has_only_moved(*old, element);
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label) {
        if (label == changed_label || (has_only_moved && !changed.moves_on(before.labels[label].elements)))
            continue;
        for (ElementRecord& copy : document.labels[label].elements)
            if (ser_is_same_series(element, copy) && ser_find_in(before.labels[label].elements, copy) &&
                !has_changed(before.labels[label], copy)) {
                ElementRecord usual = copy;
                if (old && !has_only_moved)
                    ser_become_like(before, usual, *old);
                const int right = copy.left - usual.left, down = copy.top - usual.top;  // it has made room there
                ser_become_like(document, copy, element);
                geo_move_element(copy, right, down);
            }
    }
}

void ser_take_words_along(const Document& before, Document& document)
{
    follow_company(before, document, find_changed(before, document, true));
}

void ser_follow_change(const Document& before, Document& document)
{
    if (document.current_part >= 0 || document.labels.size() != before.labels.size())
        return;
    const Changed changed = find_changed(before, document);
    std::vector<int> labels(document.labels.size());
    std::iota(labels.begin(), labels.end(), 0);
    std::swap(labels.front(), labels[document.current_label]);
    std::set<std::pair<ElementKind, int16_t>> done;
    const auto gets_or_loses_word = [&](int label, const ElementRecord& number) {  // before it
        return label == document.current_label &&
               ser_stays_in_middle(before, number) != ser_stays_in_middle(document, number);
    };
    for (const int label : labels)
        for (const ElementRecord& element : document.labels[label].elements)
            if (ser_is_spread(element) &&
                (has_changed(before.labels[label], element) || gets_or_loses_word(label, element)) &&
                done.insert({element.kind, element.link_number}).second)
                follow(before, document, label, element, changed);
    follow_company(before, document, changed);
}
