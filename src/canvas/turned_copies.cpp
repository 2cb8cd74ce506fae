#include "canvas/turned_copies.h"

#include <cstdlib>

#include "canvas/counterparts.h"
#include "doc/linked_elements.h"
#include "geometry/making_room.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/quarter_turn.h"
#include "text/text_look.h"

static int find_nearest_opposite(const View& units, const Elements& label, int index)
{
    const ElementRecord& element = label[index];
    const auto distance = [&](const ElementRecord& other) {
        return std::abs(units.label_width_px - element.left - other.left) +
               std::abs(units.label_height_px - element.top - other.top);
    };
    int nearest = -1;
    for (int i = 0; i < static_cast<int>(label.size()); ++i)
        if (label[i].kind == element.kind && doc_content(label[i]) == doc_content(element) &&
            (label[i].angle + 180) % 360 == element.angle &&
            (nearest < 0 || distance(label[i]) < distance(label[nearest])))
            nearest = i;
    return nearest;
}

static int find_turned_copy(const View& units, const Elements& label, int index)
{
    const auto is_typed = [](const ElementRecord& element) {  // series and fields have dialogs that ask
        return (element.is_barcode() || element.is_text()) && !ser_is_spread(element) && !element.is_table_value();
    };
    if (index < 0 || index >= static_cast<int>(label.size()) || !is_typed(label[index]) ||
        doc_content(label[index]).empty())
        return -1;
    const int copy = find_nearest_opposite(units, label, index);
    return copy >= 0 && find_nearest_opposite(units, label, copy) == index ? copy : -1;
}

int canvas_find_turned_copy(const Document& document, int element)
{
    return find_turned_copy(geo_unit_view(document), document.elements(), element);
}

// Whatever its place
static bool is_as_before(const ElementRecord& before, const ElementRecord& now)
{
    return doc_content(before) == doc_content(now) && (!now.is_text() || text_in_look_of(before, now) == now);
}

// What stands opposite goes as far the other way and looks like it wherever it did so before. What differs there, such
// as a larger font, stays as long as it has room for the new words.
static ElementRecord changed_copy(const Scene& units, ElementRecord before, ElementRecord now,
                                  const ElementRecord& copy_before, const ElementRecord& copy)
{
    geo_turn_half(units, before), geo_turn_half(units, now);
    ElementRecord changed = copy;
    if (now.is_barcode()) {
        changed = now;
        changed.origin = copy.origin;
        changed.help_line = copy.help_line, changed.help_line_align = copy.help_line_align;
        ser_take_group_of(changed, copy);
    } else {
        for (const LookTrait look_like : text_look)
            if (look_like(before, copy) == copy)
                changed = look_like(now, changed);
    }
    changed.*doc_kind_row(changed.kind).content = doc_content(now);
    changed.angle = now.angle;
    const auto has_room = [&] {
        changed.move_to({copy_before.left + now.left - before.left, copy_before.top + now.top - before.top});
        return geo_bring_onto_label(units, copy_before, changed);
    };
    if (!has_room() && changed.is_text()) {
        changed = text_in_look_of(now, changed);
        has_room();
    }
    return changed;
}

static bool change_on_label(const Elements& begun, const Elements& before, Document& document)
{
    const View units = geo_unit_view(document);
    Elements& label = document.elements();
    const Elements placed = label;
    const auto is_unchanged = [&](const ElementRecord& element) {
        const int old = doc_find_origin(element.origin, before);
        return old >= 0 && is_as_before(before[old], element);
    };
    bool has_changed = false, has_new_look = false;
    for (const ElementRecord& element : placed) {
        const int first = is_unchanged(element) ? -1 : doc_find_origin(element.origin, begun);
        const int first_copy = find_turned_copy(units, begun, first);
        const int copy = first_copy < 0 ? -1 : doc_find_origin(begun[first_copy].origin, label);
        if (copy < 0 || element.kind != begun[first].kind || !is_unchanged(placed[copy]))
            continue;
        // A text without letters is about to be deleted, which is meant for one of them.
        label[copy] =
            changed_copy({document, units}, begun[first], doc_content(element).empty() ? begun[first] : element,
                         begun[first_copy], placed[copy]);
        has_changed = true;
        has_new_look |= label[copy].is_text() && text_in_look_of(placed[copy], label[copy]) != label[copy];
    }
    if (has_new_look) {  // the lines beside it make room as those beside the text did
        Document old = document;
        old.elements() = placed;
        geo_keep_lines_apart(old, document, units);
    }
    return has_changed;
}

bool canvas_change_turned_copies(const Document& begun, const Document& before, Document& document)
{
    const auto change = [&] {
        const Elements& old = doc_open_label_in(before, document);
        return old != document.elements() && change_on_label(doc_open_label_in(begun, document), old, document);
    };
    if (document.current_part >= 0)
        return change();
    bool has_changed = false;
    const int current = document.current_label;
    for (document.current_label = 0; document.current_label < std::ssize(document.labels); ++document.current_label)
        has_changed |= change();
    document.current_label = current;
    return has_changed;
}
