#include "canvas/copies_on_labels.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <optional>
#include <ranges>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "barcode/series.h"
#include "doc/element_kinds.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/run_together.h"
#include "support/gdi.h"

// Two lines over each other could not be read. Pictures and shapes may lie on others of another size or colour.
static bool is_in_place_of(const Scene& units, const ElementRecord& copy, const ElementRecord& older)
{
    const auto is_line = [](const ElementRecord& text) { return !text.is_arc_text() && text.angle % 90 == 0; };
    const auto area = [](const RECT& box) { return width_of(box) * height_of(box); };
    if (!geo_are_of_one_kind(copy, older))
        return false;
    if (copy.kind == ElementKind::text)
        return is_line(copy) && is_line(older) && geo_run_together(units, copy, older);
    if (copy.is_drawn() && (copy.color != older.color || copy.pen_color() != older.pen_color()))
        return false;
    const RECT box = geo_get_exact_box(units, copy), older_box = geo_get_exact_box(units, older);
    RECT common;
    return IntersectRect(&common, &box, &older_box) && 3 * area(common) > std::max(area(box), area(older_box));
}

static bool shows_the_same(const ElementRecord& copy, const ElementRecord& older)
{
    const std::string& content = doc_content(copy);
    return !ser_is_spread(copy) && geo_are_of_one_kind(copy, older) && !content.empty() &&
           content == doc_content(older);
}

// Whether a copy is what has become of an older one, which has moved since or showed something else
static bool comes_for(const Scene& units, const ElementRecord& copy, const ElementRecord& older)
{
    return shows_the_same(copy, older) || (!ser_is_spread(copy) && is_in_place_of(units, copy, older));
}

// Then the second line there is the second line here, also after it has grown or gone down. A title that one label got
// after its name stands at another place in the order, and what each label got for itself elsewhere is no such line.
static bool is_made_alike(const Scene& units, const Elements& open, const Elements& label)
{
    const auto is_taken = [&](const Elements& elements, const ElementRecord& place) {
        return std::ranges::any_of(elements, [&](const auto& e) { return is_in_place_of(units, e, place); });
    };
    const auto may_be_pair = [&](const ElementRecord& a, const ElementRecord& b) {
        return shows_the_same(a, b) ||
               (geo_are_of_one_kind(a, b) && (is_taken(open, b) || is_taken(label, a)) &&
                (doc_content(a) == doc_content(b) || !std::ranges::count(label, doc_content(a), doc_content)));
    };
    const auto from_top = [](const Elements& elements) {
        Selection order(elements.size());
        std::iota(order.begin(), order.end(), 0);
        std::ranges::stable_sort(order, {}, [&](int i) { return elements[i].top; });
        return order;
    };
    return std::ranges::equal(open, label, may_be_pair) && from_top(open) == from_top(label);
}

// What the copies stand for on a label made like theirs; on others their place tells it.
static Selection find_counterparts(const Scene& units, const Elements& open, const Elements& copies,
                                   const Elements& label)
{
    Selection counterparts;
    for (const ElementRecord& copy : copies) {
        auto original = std::ranges::find(open, copy);
        if (original == open.end())
            original = std::ranges::find_if(open, std::bind_front(geo_is_like, std::cref(copy)));
        if (original == open.end())
            return {};
        counterparts.push_back(static_cast<int>(original - open.begin()));
    }
    return is_made_alike(units, open, label) ? counterparts : Selection();
}

static std::string content_in_place_of(const Scene& units, const Elements& open, const ElementRecord& copy,
                                       const Elements& elements)
{
    if (const Selection counterparts = find_counterparts(units, open, {copy}, elements); !counterparts.empty())
        return doc_content(elements[counterparts.front()]);
    std::string content;
    for (const ElementRecord& older : elements)
        if (is_in_place_of(units, copy, older) || geo_is_like(copy, older))
            content += doc_content(older);
    return content;
}

// What the open label says there and has said before: where others say the same, it is a copy and not their own.
static std::set<std::string> contents_of_open_label(const Document& document, const ElementRecord& copy)
{
    std::set<std::string> contents = {doc_content(copy)};
    undo_look_back([&](const Document& earlier) {
        if (earlier.current_label == document.current_label && earlier.current_part == document.current_part)
            contents.insert(
                content_in_place_of({earlier, geo_unit_view(earlier)}, document.elements(), copy, earlier.elements()));
    });
    return contents;
}

OwnContents doc_find_own(const Document& document, const Elements& copies, const ChosenLabels& chosen)
{
    const View units = geo_unit_view(document);
    const size_t labels = document.labels.size();
    OwnContents own(labels + 1);
    bool asks = false;
    for (int copy = 0; copy < static_cast<int>(copies.size()); ++copy) {
        if (ser_is_spread(copies[copy]))
            continue;
        std::vector<std::string> there(labels);
        for (size_t i = 0; i < labels; ++i)
            if (chosen.labels[i])
                there[i] = content_in_place_of({document, units}, document.elements(), copies[copy],
                                               document.labels[i].elements);
        std::set<std::string> others(there.begin(), there.end());
        others.erase("");
        const bool several_alike = others.size() == 1 && std::ranges::count(there, "") + 1 < std::ssize(there);
        for (const std::string& content : contents_of_open_label(document, copies[copy]))
            others.erase(content);
        if (others.empty())
            continue;
        asks |= !several_alike;  // which are copies of what it said long ago
        const bool each_has_own = std::ssize(there) - std::ranges::count(there, "") > 1;
        for (size_t i = 0; i < labels; ++i) {
            const bool is_only_there =  // the name that all got at first, until they had their own
                std::ranges::count(there, there[i]) == 1 && there[i] != doc_content(copies[copy]);
            const bool waits_for_own = there[i].empty() && each_has_own;  // not for the name of another one
            if (waits_for_own || others.contains(there[i]) || (!there[i].empty() && is_only_there))
                own[i].push_back(copy);
        }
        own[labels].push_back(copy);
    }
    return asks ? own : OwnContents();
}

static bool has_like(const Elements& elements, const ElementRecord& element)
{
    return std::ranges::any_of(elements, std::bind_front(geo_is_like, std::cref(element)));
}

// A title that has grown would run over the name below it. Lines that stay go to the height of those on the open label.
static void replace_counterparts(const Scene& units, const Elements& open, const Elements& copies,
                                 const Selection& counterparts, Elements& label)
{
    Selection staying;
    for (int i = 0; i < static_cast<int>(label.size()); ++i)
        if (label[i].is_text() && !std::ranges::count(counterparts, i))
            staying.push_back(i);
    const auto is_run_over = [&](int line) {
        return std::ranges::any_of(copies, [&](const auto& copy) { return is_in_place_of(units, copy, label[line]); });
    };
    if (std::ranges::any_of(staying, is_run_over))
        for (const int line : staying) {
            const POINT way = {open[line].left - label[line].left, open[line].top - label[line].top};
            const bool is_level = label[line].angle % 180 == 0;
            geo_move_element(label[line], is_level ? 0 : way.x, is_level ? way.y : 0);
        }
    for (size_t i = 0; i < copies.size(); ++i)
        if (!ser_is_spread(copies[i]))
            label[counterparts[i]] = copies[i];
}

// How far a line of another label has moved on the open one. Nothing: it is there as well, or is copied itself.
static std::optional<POINT> way_on_open(const Elements& open, const Elements& copies, const ElementRecord& there)
{
    std::optional<POINT> way;
    for (const ElementRecord& element : open) {
        if (!shows_the_same(element, there))
            continue;
        if (geo_is_like(element, there) || has_like(copies, element))
            return std::nullopt;
        if (!way)
            way = POINT{element.left - there.left, element.top - there.top};
    }
    return way;
}

// A line that has grown or is new has moved those below it on the open label. They move as far on the others, and with
// them what these have of their own.
static void make_room(const Scene& units, const Elements& open, const Elements& copies, Elements& label)
{
    std::vector<std::pair<int, POINT>> moved;
    const auto push_away = [&](const ElementRecord& coming, const auto& way_of) {
        for (int i = 0; i < static_cast<int>(label.size()); ++i) {
            if (std::ranges::count(moved, i, &std::pair<int, POINT>::first) || !is_in_place_of(units, coming, label[i]))
                continue;
            const std::optional<POINT> way = way_of(label[i]);
            if (!way)
                continue;
            const ElementRecord before = label[i];
            geo_move_element(label[i], way->x, way->y);
            geo_bring_onto_label(units, before, label[i]);
            moved.emplace_back(i, *way);
        }
    };
    for (const ElementRecord& copy : copies)
        if (!ser_is_spread(copy))
            push_away(copy, [&](const ElementRecord& there) { return way_on_open(open, copies, there); });
    for (size_t i = 0; i < moved.size(); ++i) {  // what has moved can move others
        const auto [element, way] = moved[i];
        push_away(ElementRecord(label[element]), [&](const ElementRecord& there) {
            return std::ranges::count(open, there) ? std::nullopt : std::optional(way);
        });
    }
}

static void replace_older(const Scene& units, const Elements& open, const Elements& copies, Elements& label)
{
    make_room(units, open, copies, label);
    for (int i = static_cast<int>(label.size()) - 1; i >= 0; --i) {
        const auto comes = [&](const ElementRecord& copy) { return comes_for(units, copy, label[i]); };
        const auto copy = std::ranges::find_if(copies, comes);
        if (copy == copies.end() || has_like(open, label[i]) || has_like(copies, label[i]))
            continue;
        if (has_like(label, *copy))
            doc_remove_element(label, i);
        else
            label[i] = *copy;  // what lay over the older one lies over it as well
    }
}

static bool copy_to(const Scene& units, const Elements& open, Elements& elements, const Elements& copies,
                    size_t capacity)
{
    Elements filled = elements;
    if (const Selection counterparts = find_counterparts(units, open, copies, elements); !counterparts.empty())
        replace_counterparts(units, open, copies, counterparts, filled);
    else
        replace_older(units, open, copies, filled);
    geo_merge_copies(filled, copies);
    if (filled.size() > capacity)
        return false;
    elements = std::move(filled);
    return true;
}

// Parts can be smaller than the label the copies come from. What would begin beyond their edge, where nobody sees it,
// begins at the edge.
static Elements on_part(const SheetFormat& format, int part, Elements copies)
{
    Document room;
    room.format = format, room.current_part = part;
    const View units = geo_unit_view(room);
    for (ElementRecord& copy : copies) {
        const RECT box = geo_get_exact_box({room, units}, copy);
        geo_move_element(copy, box.left < units.label_width_px ? 0 : -box.left,
                         box.top < units.label_height_px ? 0 : -box.top);
    }
    return copies;
}

static Elements without_own(Elements copies, const OwnContents& own, size_t place)
{
    if (!own.empty())
        for (const int copy : own[place] | std::views::reverse)
            doc_remove_element(copies, copy);
    return copies;
}

bool doc_copy_to_labels(Document& document, const Elements& copies, const ChosenLabels& chosen, const OwnContents& own)
{
    bool all_had_room = true;
    const Document before = document;
    const View view = geo_unit_view(before);
    const Scene units = {before, view};
    const Elements& open = before.elements();
    for (size_t i = 0; i < document.labels.size(); ++i)
        if (chosen.labels[i])
            all_had_room &= copy_to(units, open, document.labels[i].elements, without_own(copies, own, i),
                                    max_elements / document.labels.size());
    const Elements for_parts = without_own(copies, own, document.labels.size());
    for (size_t i = 0; i < document.parts.size(); ++i)
        if (chosen.parts[i])
            all_had_room &= copy_to(units, on_part(document.format, static_cast<int>(i), open), document.parts[i],
                                    on_part(document.format, static_cast<int>(i), for_parts), max_part_elements);
    return all_had_room;
}

void doc_clear_labels(Document& document, const ChosenLabels& chosen)
{
    ser_clear_labels(document, chosen.labels);
    for (size_t i = 0; i < document.parts.size(); ++i)
        if (chosen.parts[i])
            document.parts[i].clear();
}
