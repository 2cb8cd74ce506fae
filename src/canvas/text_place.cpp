#include "canvas/text_place.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string>
#include <utility>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/view_aids.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/making_room.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "support/measure.h"
#include "text/new_text.h"

static TextPlace place_under_edit;

RECT canvas_box_to_read(const ElementRecord& text)
{
    const View units = geo_view_to_read(geo_unit_view(g_open.document, g_open.view.orientation), text);
    return geo_get_exact_box({g_open.document, units}, text);
}

static LabelPoint corner_of(const ElementRecord& text) { return {text.left, text.top}; }

TextHold canvas_find_hold(const Scene& label, int text)
{
    constexpr int unseen = 2;
    const RECT box = geo_get_element_view_box(label, label.document.elements()[text]);
    const POINT first = canvas_first_line(label.view);
    const bool begins_by_itself = std::abs(first.x - box.left) <= unseen && std::abs(first.y - box.top) <= unseen;
    return begins_by_itself ? TextHold() : geo_find_hold(label, text);
}

TextHold canvas_find_hold(int element)
{
    const ElementRecord& text = g_open.document.elements()[element];
    if (text.is_edit_box())
        return {};
    return canvas_find_hold({g_open.document, geo_view_to_read(g_open.view, text)}, element);
}

TextPlace canvas_text_place()
{
    TextPlace place = place_under_edit;
    const LabelPoint now = corner_of(g_open.document.elements()[g_open.current_element]);
    if (now != place.now && now != place.begun) {  // something else has moved it since
        place.begun = now;
        place.hold = canvas_find_hold(g_open.current_element);
    }
    place.now = now;
    return place;
}

// Where single lines were begun that have moved back, by their letters: copies and steps of undo know it, too.
static std::map<std::string, TextPlace> moved_back;

std::optional<LabelPoint> canvas_place_begun(const ElementRecord& text)
{
    const auto line = moved_back.find(text.text);
    if (line == moved_back.end())
        return std::nullopt;
    const TextPlace& place = line->second;
    const LabelPoint corner = corner_of(text);
    return corner == place.now || corner == place.begun ? std::optional(place.begun) : std::nullopt;
}

void canvas_forget_place_begun(const ElementRecord& text) { moved_back.erase(text.text); }

static TextPlace place_of(int element)
{
    const ElementRecord& text = g_open.document.elements()[element];
    const auto begun = canvas_place_begun(text);
    const TextHold hold = canvas_find_hold(element);
    return {begun.value_or(corner_of(text)),
            corner_of(text),
            begun && !hold.is_of_price ? TextHold{} : hold,
            text.text.empty(),
            {}};
}

// Gives where another element lies then.
static int leave_text(int next)
{
    Elements& elements = g_open.document.elements();
    const int left = g_open.current_element;
    const bool is_empty = g_canvas.caret_shown && next != left && left < static_cast<int>(elements.size()) &&
                          elements[left].has_only_begun();
    if (!is_empty)
        return next;
    doc_remove_element(elements, left);
    g_open.current_element = std::max(left - 1, 0);
    std::erase(g_open.selection, left);
    for (int& selected : g_open.selection)
        selected -= selected > left;
    return next - (next > left);
}

void canvas_place_caret(int element, int caret_index, std::optional<TextPlace> place)
{
    element = leave_text(element);
    g_open.selection.clear();
    g_open.current_element = element;
    text_take_look_of(g_open.document.elements()[element]);  // what is put behind it goes on like this
    g_canvas.tool = {ToolMode::type_text};
    g_canvas.caret_shown = true;
    g_canvas.typed.reset();
    place_under_edit = place ? *place : place_of(element);
    canvas_show_caret_at(caret_index);
    doc_show_again();
}

void canvas_start_text_edit()
{
    if (g_open.selection.size() != 1)
        return;
    const int index = g_open.selection.front();
    if (canvas_takes_letters(g_open.document.elements()[index]))
        canvas_place_caret(index, 0);
}

void canvas_go_on_in_dragged_text()
{
    const Elements& elements = g_open.document.elements();
    const int text = g_open.current_element;
    if (canvas_is_dragged_selected() && text < std::ssize(elements) && canvas_takes_letters(elements[text]))
        canvas_place_caret(text, std::min(g_canvas.caret_index, static_cast<int>(elements[text].text.size())));
}

void canvas_end_typing()
{
    g_canvas.at_edge = 0;
    if (!g_canvas.caret_shown)
        return;
    leave_text(-1);
    g_canvas.caret_shown = false;
    canvas_update_caret();
    if (g_canvas.typed)
        doc_show_again();  // the overview of the sheet follows at once
    g_canvas.typed.reset();
}

// More than its box holds could neither be seen nor printed.
static bool has_room_in_box(const Scene& scene, const ElementRecord& before, const ElementRecord& changed)
{
    const int box = cut(changed.box_width / scene.view.zoom);
    return !changed.is_edit_box() ||
           geo_measure_char_advances(scene, changed) <= std::max(box, geo_measure_char_advances(scene, before));
}

static bool runs_over(int end_of_line_above, const ElementRecord& text)
{
    constexpr int rounding = 2;
    return canvas_box_to_read(text).top < end_of_line_above - rounding;
}

static void move_lines_above(LabelPoint from, LabelPoint to)
{
    Elements& elements = g_open.document.elements();
    const int current = g_open.current_element;
    for (int line = std::max(current - place_under_edit.lines + 1, 0); line < current; ++line)
        geo_move_element(elements[line], to.x - from.x, to.y - from.y);
}

bool canvas_change_letters(ElementRecord& text, std::string letters)
{
    const Scene scene = g_open.scene();
    TextPlace place = canvas_text_place();
    ElementRecord changed = text;
    changed.text = std::move(letters);
    changed.set_whole_text(changed.text + text.lines_without_room());
    changed.move_to(place.begun);
    geo_put_back({scene.document, geo_view_to_read(scene.view, text)}, place.hold, changed);
    const bool is_first = text.text.empty() && !text.is_edit_box();
    if (is_first)  // Enter leads to where only smaller letters have room
        geo_bring_onto_label(scene, changed);
    if (!view_settle_text(scene, g_open.current_element, scene.document, changed, TextStays::as_placed) ||
        !has_room_in_box(scene, text, changed) ||
        (is_first && place.end_of_line_above && runs_over(*place.end_of_line_above, changed)))
        return false;
    const LabelPoint before = std::exchange(place.now, corner_of(changed));
    const bool is_held = place.hold.anchor != TextAnchor::start;
    const bool moves_lines = place.now != before && !is_held && place.lines > 1;

    RECT area = geo_unite(geo_get_element_view_box(scene, text), geo_get_element_view_box(scene, changed));
    InflateRect(&area, 8, 8);  // letters reach beyond their cells
    if (moves_lines)
        GetClientRect(g_canvas.canvas, &area);
    static bool erasing;  // the last change took letters away
    const bool was_erasing = std::exchange(erasing, changed.text.size() < text.text.size());
    const bool goes_on = g_canvas.typed == undo_newest_step() &&  // the text may have got another font since
                         (was_erasing || !erasing);               // who erases too much gets all of it back
    if (goes_on)
        moved_back.erase(text.text);  // no step leads there
    LabelChange change;
    if (is_first && place.end_of_line_above && !place.before_first_letter)
        place.before_first_letter = std::make_shared<const Elements>(scene.document.elements());
    text = std::move(changed);
    text_take_look_of(text);
    if (moves_lines)
        move_lines_above(before, place.now);
    if (!is_held && place.lines < 2 && place.now != place.begun)
        moved_back[text.text] = place;
    // Whether it finds room or not, `text` is gone then.
    if (place.end_of_line_above && !geo_make_room_for_line(g_open.document, geo_view_to_read(scene.view, text),
                                                           g_open.current_element, *place.end_of_line_above))
        return false;
    place_under_edit = place;
    change.keep_letter(goes_on ? LabelChange::last_step : LabelChange::own_step, area);
    g_canvas.typed = undo_newest_step();
    return true;
}
