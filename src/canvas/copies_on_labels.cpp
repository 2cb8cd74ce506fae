#include "canvas/copies_on_labels.h"

#include <algorithm>
#include <functional>
#include <map>
#include <ranges>
#include <set>
#include <string>
#include <tuple>
#include <utility>

#include "barcode/series.h"
#include "canvas/counterparts.h"
#include "canvas/view_aids.h"
#include "doc/element_kinds.h"
#include "doc/linked_elements.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/groups.h"
#include "geometry/making_room.h"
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

static bool is_run_over(const Scene& units, const ElementRecord& older, const Elements& copies)
{
    return std::ranges::any_of(copies, [&](const ElementRecord& copy) { return is_in_place_of(units, copy, older); });
}

static std::vector<int> find_originals(const Elements& copies, const Elements& open)
{
    std::vector<int> originals;
    for (const ElementRecord& copy : copies) {
        int original = static_cast<int>(open.size()) - 1;
        while (original >= 0 && (open[original] != copy || std::ranges::count(originals, original)))
            --original;
        originals.push_back(original);
    }
    return originals;
}

// For copies of some of them
static std::vector<int> find_older_copies(const Scene& units, const Elements& copies, const Elements& label)
{
    const Elements& open = units.document.elements();
    const std::vector<int> counterparts = doc_find_counterparts(units, open, label);
    std::vector<int> older = find_originals(copies, open);
    for (int& copy : older)
        copy = copy < 0 ? -1 : counterparts[copy];
    return older;
}

// What labels may have of their own: a name, a photo or the colour of a shape
static std::string content_of(const ElementRecord& element)
{
    return element.is_drawn() ? std::to_string(element.color) + " " + std::to_string(element.pen_color())
                              : doc_content(element);
}

OwnContents doc_find_own(const Document& document, const Elements& copies, const ChosenLabels& chosen)
{
    const View view = geo_unit_view(document);
    const auto contents_on = [&](const Elements& label) {
        std::vector<std::string> contents;
        for (const int there : find_older_copies({document, view}, copies, label))
            contents.push_back(there < 0 ? "" : content_of(label[there]));
        return contents;
    };
    const size_t labels = document.labels.size();
    std::vector<std::vector<std::string>> contents(labels, std::vector<std::string>(copies.size()));
    for (size_t i = 0; i < labels; ++i)
        if (chosen.labels[i])
            contents[i] = contents_on(document.labels[i].elements);
    // What the open label says and has said before: where all others say the same, it is a copy and not their own.
    std::vector<std::vector<std::string>> said = {contents_on(document.elements())};
    doc_look_back(document, [&](const Elements& earlier) { said.push_back(contents_on(earlier)); });

    OwnContents own(labels + 1);
    bool asks = false;
    for (int copy = 0; copy < static_cast<int>(copies.size()); ++copy) {
        if (ser_is_spread(copies[copy]))
            continue;
        std::vector<std::string> there;
        for (const std::vector<std::string>& label : contents)
            there.push_back(label[copy]);
        std::set<std::string> texts(there.begin(), there.end());
        texts.erase("");
        if (texts.empty())
            continue;
        const auto filled = std::ssize(there) - std::ranges::count(there, "");
        // A common line stays one when a single label has an exception.
        const auto is_common = [&](const std::string& text) {
            const auto labels_with = std::ranges::count(there, text);
            return (labels_with == filled || (labels_with >= 3 && labels_with == filled - 1)) &&
                   std::ranges::any_of(said, [&](const auto& earlier) { return earlier[copy] == text; });
        };
        const auto common = std::ranges::find_if(texts, is_common);
        if (common != texts.end() && texts.size() == 1)
            continue;
        asks |= texts.size() > 1 || filled == 1;  // else all have what it said long ago
        for (size_t i = 0; i < labels; ++i) {
            const bool gets_copy =
                there[i] == content_of(copies[copy]) || (common != texts.end() && there[i] == *common);
            if ((!there[i].empty() || filled > 1) && !gets_copy)  // each has or gets its own
                own[i].push_back(copy);
        }
        own[labels].push_back(copy);
    }
    if (asks)
        return own;
    const auto has_more = [&](const Elements& label) {
        const std::vector<int> older = find_older_copies({document, view}, copies, label);
        return std::ranges::count_if(label, std::not_fn(ser_is_spread)) >
               std::ssize(older) - std::ranges::count(older, -1);
    };
    for (size_t i = 0; i < labels; ++i)
        if (chosen.labels[i] && chosen.become_like && has_more(document.labels[i].elements))
            return OwnContents(labels + 1);  // gets all copies, beside what it has more
    return {};
}

CopiedNames doc_name_copies(const Document& document, const Elements& copies, const ChosenLabels& chosen,
                            const OwnContents& own)
{
    CopiedNames names;
    const auto add = [](std::vector<std::string>& list, const ElementRecord& element) {
        if (const std::string name = doc_summary(element);
            !content_of(element).empty() && !std::ranges::count(list, name))
            list.push_back(name);
    };
    const View view = geo_unit_view(document);
    for (size_t i = 0; i < document.labels.size(); ++i) {
        if (!chosen.labels[i])
            continue;
        const Elements& label = document.labels[i].elements;
        const std::vector<int> older = find_older_copies({document, view}, copies, label);
        for (int copy = 0; copy < std::ssize(copies); ++copy) {
            const bool is_there = older[copy] >= 0;
            if (std::ranges::count(own[i], copy) == 0 &&
                (!is_there || content_of(label[older[copy]]) != content_of(copies[copy])))
                add(names.copied, copies[copy]);
            else if (std::ranges::count(own[i], copy) && is_there)
                add(names.own, label[older[copy]]);
        }
        for (int there = 0; chosen.become_like && there < std::ssize(label); ++there)
            if (!ser_is_spread(label[there]) && !std::ranges::count(older, there))
                add(names.own, label[there]);
    }
    return names;
}

// Of a box: where texts of different lengths stand alike
using Anchor = int (*)(const RECT& box);
static int left_of(const RECT& box) { return box.left; }
static int right_of(const RECT& box) { return box.right; }
static int top_of(const RECT& box) { return box.top; }
static int bottom_of(const RECT& box) { return box.bottom; }
static int centre_of(const RECT& box) { return (box.left + box.right) / 2; }
static int middle_of(const RECT& box) { return (box.top + box.bottom) / 2; }

namespace {
struct Follows {  // by what an element goes where its counterpart on the open label is; nullptr: it stays
    Anchor sideways = nullptr, in_height = nullptr;
};
}  // namespace

static RECT place_of(const Scene& units, const ElementRecord& element)
{
    const auto [left, top] = std::pair(element.left, element.top);
    return element.is_arc_text() ? RECT{left, top, left, top} : geo_get_exact_box(units, element);
}

// A title that has grown would run over the name below it. Lines that stay go to the height of those on the open label,
// and what only this label has goes as far as the line that would come over it.
static void make_room(const Scene& units, const Elements& open, const Elements& copies, const std::vector<int>& staying,
                      const std::vector<Follows>& follows, Elements& label)
{
    const auto is_in_the_way = [&](int line) {
        return line >= 0 && label[line].is_text() && is_run_over(units, label[line], copies);
    };
    const bool are_run_over = std::ranges::any_of(staying, is_in_the_way);
    const Elements before = label;
    std::vector<std::pair<int, LabelPoint>> moved;
    const auto move = [&](int line, LabelPoint way) {
        geo_move_element(label[line], way.x, way.y);
        moved.emplace_back(line, way);
    };
    for (size_t i = 0; i < open.size(); ++i) {
        const int line = staying[i];
        if (line < 0 || open[i].is_arc_text() != label[line].is_arc_text())
            continue;
        Follows goes = follows.empty() ? Follows() : follows[i];
        if (are_run_over && open[i].is_text())
            (label[line].runs_upright() ? goes.sideways : goes.in_height) =
                label[line].runs_upright() ? left_of : top_of;
        const RECT there = place_of(units, open[i]), here = place_of(units, label[line]);
        const auto way = [&](Anchor anchor) {
            const int distance = anchor ? anchor(there) - anchor(here) : 0;
            return std::abs(distance) > 1 ? distance : 0;  // a middle is rounded
        };
        move(line, {way(goes.sideways), way(goes.in_height)});
        if (geo_lies_on_label(units, before[line]))
            geo_bring_onto_label(units, label[line]);
    }
    for (size_t i = 0; i < moved.size(); ++i)
        for (int line = 0; line < static_cast<int>(label.size()); ++line) {
            const auto [above, way] = moved[i];
            const bool is_own = std::ranges::find(moved, line, &std::pair<int, LabelPoint>::first) == moved.end() &&
                                !std::ranges::count(copies, label[line]);
            if (is_own && is_in_place_of(units, label[above], label[line]) &&
                !is_in_place_of(units, before[above], label[line])) {
                move(line, way);
                geo_bring_onto_label(units, before[line], label[line]);
            }
        }
}

static bool run_together(const Scene& units, const Elements& label)
{
    for (auto line = label.begin(); line != label.end(); ++line)
        if (line->is_text() && std::any_of(label.begin(), line, std::bind_front(is_in_place_of, units, *line)))
            return true;
    return false;
}

static bool copy_to(const Scene& units, const Elements& open, Elements& elements, const Elements& copies,
                    size_t capacity, const std::vector<Follows>& follows = {})
{
    const std::vector<int> originals = find_originals(copies, open),
                           counterparts = doc_find_counterparts(units, open, elements);
    const auto fill = [&](bool in_older_places) {
        Elements filled = elements, placed = copies;
        std::vector<int> staying = counterparts;
        for (size_t i = 0; i < open.size(); ++i)
            if (staying[i] >= 0)
                filled[staying[i]].origin = open[i].origin;
        for (size_t i = 0; i < copies.size(); ++i)
            if (const int original = originals[i]; original >= 0 && staying[original] >= 0) {
                ElementRecord& older = filled[staying[original]];
                if (in_older_places)
                    placed[i].move_to({older.left, older.top});
                older = placed[i];  // what lay over the older one lies over it as well
                staying[original] = -1;
            }
        if (!in_older_places)
            make_room(units, open, placed, staying, follows, filled);
        const int top = originals.empty() ? -1 : originals.back();
        const auto above = std::find_if(top < 0 ? staying.end() : staying.begin() + top, staying.end(),
                                        [](int there) { return there >= 0; });
        geo_merge_copies(filled, placed, Likes::replaced, above == staying.end() ? INT_MAX : *above);
        return filled;
    };
    Elements filled = fill(false);
    if (run_together(units, filled) && !run_together(units, elements))
        if (Elements as_before = fill(true); as_before.size() == filled.size() && !run_together(units, as_before))
            filled = std::move(as_before);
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

static ElementRecord coloured_like(const ElementRecord& line, ElementRecord text)
{
    text.color = line.color;
    return text;
}

static ElementRecord written_like(const ElementRecord& line, ElementRecord text)
{
    text.set_face(line.face_name, line.font().lfCharSet);
    text.set_font_weight(line.font_weight());
    text.set_italic(line.is_italic());
    text.set_underlined(line.is_underlined());
    return text;
}

// What labels keep instead of copies moves with these from where most have it: else the first place would stand above
// its class on one medal and below it on the next. For each label
static std::vector<std::vector<Follows>> find_followers(const Scene& units, const Elements& copies,
                                                        const OwnContents& own)
{
    const Document& document = units.document;
    const Elements& open = document.elements();
    std::vector<std::vector<Follows>> followers(document.labels.size(), std::vector<Follows>(open.size()));
    std::vector<std::map<int, RECT>> places(open.size());  // by label
    for (int label = 0; label < std::ssize(own) - 1; ++label)
        if (label != document.current_label) {
            const Elements& elements = document.labels[label].elements;
            const std::vector<int> counterparts = doc_find_counterparts(units, open, elements);
            for (size_t i = 0; i < open.size(); ++i)
                if (counterparts[i] >= 0)
                    places[i][label] = place_of(units, elements[counterparts[i]]);
        }
    // By what most are alike; when that is several things, by what brings them less far.
    const auto follow = [&](int original, Anchor Follows::*by, std::initializer_list<Anchor> anchors) {
        const std::map<int, RECT>& there = places[original];
        std::tuple<size_t, int, Anchor, int> best = {std::max<size_t>(1, there.size() / 2), INT_MIN, nullptr, 0};
        for (const Anchor anchor : anchors)
            for (const auto& [one, usual] : there) {
                const auto alike = std::ranges::count_if(
                    there, [&](const auto& other) { return std::abs(anchor(other.second) - anchor(usual)) <= 1; });
                const int way = std::abs(anchor(place_of(units, open[original])) - anchor(usual));
                if (std::pair(static_cast<size_t>(alike), -way) > std::pair(std::get<0>(best), std::get<1>(best)) &&
                    alike > 1 && 2 * alike > std::ssize(there))
                    best = {alike, -way, anchor, anchor(usual)};
            }
        const auto [count, way, anchor, place] = best;
        for (const auto& [label, box] : there)
            if (anchor && std::abs(anchor(box) - place) <= 1)
                followers[label][original].*by = anchor;
    };
    for (const int original : find_originals(copies, open))
        if (original >= 0) {
            follow(original, &Follows::sideways, {left_of, centre_of, right_of});
            follow(original, &Follows::in_height, {top_of, middle_of, bottom_of});
        }
    return followers;
}

static ElementRecord as_large_as(const ElementRecord& line, ElementRecord text)
{
    text.set_letter_height(line.letter_height());
    return text;
}

static ElementRecord in_look_of(const ElementRecord& line, const ElementRecord& text)
{
    return coloured_like(line, written_like(line, as_large_as(line, text)));
}

static bool look_alike(const ElementRecord& line, const ElementRecord& text)
{
    return text.kind == ElementKind::text && line.is_text() && in_look_of(line, text) == text;
}

// For each label what stands there for the copies, or -1
using OlderCopies = std::vector<std::vector<int>>;

// A long name may be small for want of room, which is no reason for the others.
static bool has_room_for(const Scene& units, const ElementRecord& copy, int letter_height)
{
    const Elements& open = units.document.elements();
    const int line = find_originals({copy}, open).front();
    if (line < 0)
        return true;
    ElementRecord larger = copy;
    larger.set_letter_height(letter_height);
    view_settle_text(units, line, units.document, larger);
    const Overhang overhang = geo_get_overhang(units, larger);
    const RECT before = geo_get_exact_box(units, copy);
    RECT now = geo_get_exact_box(units, larger);  // in its line: those below it make room
    if (copy.runs_upright())
        now.left = before.left, now.right = before.right;
    else
        now.top = before.top, now.bottom = before.bottom;
    const auto comes_over = [&](const ElementRecord& other) {
        const RECT box = geo_get_exact_box(units, other);
        RECT common;
        return !other.is_drawn() && IntersectRect(&common, &box, &now) && !IntersectRect(&common, &box, &before);
    };
    return (copy.runs_upright() ? std::max(overhang.top, overhang.bottom) : std::max(overhang.left, overhang.right)) <=
               0 &&
           std::ranges::none_of(open, comes_over);
}

// A second name on a label goes on looking like the line that it was like, the last of several.
static void adapt_second_names(const Scene& units, const Scene& before, const std::vector<int>& lines, Elements& label)
{
    const Elements& old = before.document.elements();
    const std::vector<int> known = doc_find_counterparts(units, units.document.elements(), old);
    for (int text = 0; text < std::ssize(old); ++text)
        for (const int line : lines)
            if (line >= 0 && !std::ranges::count(known, text) && look_alike(old[line], old[text])) {
                label[text] = in_look_of(label[line], old[text]);
                view_settle_text(before, text, before.document, label[text]);
            }
}

// The names that labels keep take on the look of the open label's where they looked as most do: some may have been made
// different on purpose. One that would lose its end stays as it is, too.
static void adapt_own_texts(const Scene& units, const Elements& copies, const ChosenLabels& chosen, Document& document)
{
    Document before = document;
    before.current_part = -1;
    const View view = geo_unit_view(before);
    OlderCopies older(document.labels.size(), std::vector<int>(copies.size(), -1));
    for (size_t i = 0; i < older.size(); ++i)
        if (chosen.labels[i])
            older[i] = find_older_copies(units, copies, document.labels[i].elements);
    bool are_resized = false;
    for (int copy = 0; copy < std::ssize(copies); ++copy) {
        Elements texts;
        for (size_t i = 0; i < older.size(); ++i)
            if (older[i][copy] >= 0)
                texts.push_back(document.labels[i].elements[older[i][copy]]);
        for (const auto look_like : {coloured_like, written_like, as_large_as}) {
            const auto looks_like = [&](const ElementRecord& line) {
                return [&](const ElementRecord& text) { return look_like(line, text) == text; };
            };
            const auto usual = std::ranges::find_if(texts, [&](const ElementRecord& one) {
                return 2 * std::ranges::count_if(texts, looks_like(one)) > std::ssize(texts);
            });
            if (usual == texts.end() || !copies[copy].is_text() || looks_like(*usual)(copies[copy]))
                continue;
            const bool resizes = look_like == as_large_as;
            if (resizes && !has_room_for(units, copies[copy], usual->letter_height()))
                continue;
            are_resized |= resizes;
            for (size_t i = 0; i < older.size(); ++i)
                if (const int text = older[i][copy];
                    text >= 0 && looks_like(*usual)(document.labels[i].elements[text])) {
                    before.current_label = static_cast<int>(i);
                    ElementRecord& kept = document.labels[i].elements[text];
                    ElementRecord changed = look_like(copies[copy], kept);
                    if (view_settle_text({before, view}, text, before, changed))
                        kept = std::move(changed);
                }
        }
    }
    for (size_t i = 0; i < older.size(); ++i) {
        before.current_label = document.current_label = static_cast<int>(i);
        adapt_second_names(units, {before, view}, older[i], document.elements());
        if (are_resized)
            geo_keep_lines_apart(before, document, view);
    }
    document.current_label = units.document.current_label;
}

void doc_remove_deleted(Document& document, const ChosenLabels& chosen)
{
    std::vector<Elements*> labels;
    for (size_t i = 0; i < document.labels.size(); ++i)
        if (chosen.become_like && chosen.labels[i] && !document.labels[i].elements.empty())
            labels.push_back(&document.labels[i].elements);
    doc_look_back(document, [&](const Elements& earlier) {
        for (const ElementRecord& deleted : earlier) {
            const auto is_same = [&](const ElementRecord& there) {
                return content_of(there) == content_of(deleted) &&
                       (there.origin == deleted.origin || geo_is_like(deleted, there));
            };
            const auto has_it = [&](const Elements* label) { return std::ranges::any_of(*label, is_same); };
            if (!ser_is_spread(deleted) && doc_find_origin(deleted.origin, document.elements()) < 0 &&
                std::ranges::none_of(document.elements(), is_same) && std::ranges::all_of(labels, has_it))
                for (Elements* label : labels)
                    doc_remove_elements(*label, is_same);
        }
    });
}

void doc_remove_own(Document& document, const ChosenLabels& chosen)
{
    for (size_t i = 0; i < document.labels.size(); ++i)
        if (chosen.labels[i] && chosen.become_like)
            doc_remove_elements(document.labels[i].elements, std::not_fn(ser_is_spread));
}

bool doc_copy_to_labels(Document& document, const Elements& copies, const ChosenLabels& chosen, const OwnContents& own)
{
    bool all_had_room = true;
    const Document before = document;
    const View view = geo_unit_view(before);
    const Scene units = {before, view};
    const Elements& open = before.elements();
    if (!own.empty())
        adapt_own_texts(units, copies, chosen, document);
    const std::vector<std::vector<Follows>> followers = find_followers(units, copies, own);
    for (size_t i = 0; i < document.labels.size(); ++i)
        if (chosen.labels[i])
            all_had_room &= copy_to(units, open, document.labels[i].elements, without_own(copies, own, i),
                                    max_elements / document.labels.size(), followers[i]);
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
