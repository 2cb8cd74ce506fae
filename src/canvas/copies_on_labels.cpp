#include "canvas/copies_on_labels.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>

#include "barcode/series.h"
#include "canvas/counterparts.h"
#include "canvas/kept_contents.h"
#include "doc/linked_elements.h"
#include "geometry/drawing_order.h"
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

static bool is_run_over(const Scene& units, const ElementRecord& older, const Elements& copies)
{
    return std::ranges::any_of(copies, [&](const ElementRecord& copy) { return is_in_place_of(units, copy, older); });
}

// A title that has grown would run over the name below it. Lines that stay go to the height of those on the open label,
// and what only this label has goes as far as the line that would come over it.
static void make_room(const Scene& units, const Elements& open, const Elements& copies, const std::vector<int>& staying,
                      const std::vector<KeptPlace>& places, Elements& label)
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
        if (line < 0 || open[i].is_arc_text() != label[line].is_arc_text() ||
            open[i].arc_radius != label[line].arc_radius)
            continue;
        move(line, doc_way_of_kept(units, open[i], label[line], places.empty() ? KeptPlace() : places[i],
                                   are_run_over && open[i].is_text()));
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

// A new stripe that lies behind the names there does so here as well.
static void draw_new_ones_below(const Elements& open, const std::vector<int>& counterparts, Elements& label)
{
    const auto place_there = [&](int i) { return doc_find_origin(label[i].origin, open); };
    std::vector<int> order, new_ones;
    for (int i = 0; i < std::ssize(label); ++i)
        (place_there(i) >= 0 && counterparts[place_there(i)] < 0 ? new_ones : order).push_back(i);
    std::ranges::sort(new_ones, std::greater(), place_there);
    for (const int i : new_ones)
        order.insert(std::ranges::find_if(order, [&](int other) { return place_there(other) > place_there(i); }), i);
    Selection none;
    geo_reorder(label, none, order);
}

static bool copy_to(const Scene& units, const Elements& open, Elements& elements, Elements copies,
                    const OwnOnLabel& own, size_t capacity, const std::vector<KeptPlace>& places = {})
{
    std::vector<int> originals = doc_find_originals(copies, open);
    const std::vector<int> counterparts = doc_find_counterparts(units, open, elements);
    for (const auto& [copy, trait] : own.looks)
        if (const int there = counterparts[originals[copy]]; there >= 0)
            copies[copy] = trait(elements[there], copies[copy]);
    for (const int copy : own.contents | std::views::reverse) {
        doc_remove_element(copies, copy);
        originals.erase(originals.begin() + copy);
    }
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
        if (!in_older_places) {
            make_room(units, open, placed, staying, places, filled);
            doc_move_with_copies(units, elements, counterparts, filled);
        }
        geo_merge_copies(filled, placed);
        draw_new_ones_below(open, counterparts, filled);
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

bool doc_copy_to_labels(Document& document, Elements copies, const ChosenLabels& chosen, const OwnContents& own,
                        std::vector<std::string>* lacking_room)
{
    doc_set_editions(document, copies);
    bool all_had_room = true;
    const Document before = document;
    const View view = geo_unit_view(before);
    const Scene units = {before, view};
    const Elements& open = before.elements();
    if (!own.empty()) {
        const std::vector<std::string> names =
            doc_adapt_kept(units, copies, doc_before_changes(before), chosen, own, document);
        if (lacking_room)
            *lacking_room = names;
    }
    const auto own_on = [&](size_t place) { return own.empty() ? OwnOnLabel() : own[place]; };
    const std::vector<std::vector<KeptPlace>> kept_places = doc_find_kept_places(units, copies, own);
    for (size_t i = 0; i < document.labels.size(); ++i)
        if (chosen.labels[i])
            all_had_room &= copy_to(units, open, document.labels[i].elements, copies, own_on(i),
                                    max_elements / document.labels.size(), kept_places[i]);
    for (size_t i = 0; i < document.parts.size(); ++i)
        if (chosen.parts[i])
            all_had_room &= copy_to(units, on_part(document.format, static_cast<int>(i), open), document.parts[i],
                                    on_part(document.format, static_cast<int>(i), copies),
                                    own_on(document.labels.size()), max_part_elements);
    return all_had_room;
}

void doc_clear_labels(Document& document, const ChosenLabels& chosen)
{
    ser_clear_labels(document, chosen.labels);
    for (size_t i = 0; i < document.parts.size(); ++i)
        if (chosen.parts[i])
            document.parts[i].clear();
}
