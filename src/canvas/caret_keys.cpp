#include "canvas/caret_keys.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/text_place.h"
#include "geometry/groups.h"
#include "geometry/making_room.h"
#include "geometry/next_element.h"
#include "geometry/orientation.h"
#include "support/gdi.h"

// Where the caret goes from a place, by a letter or, with Ctrl, by a word and the blanks behind it
static int place_beside(const std::string& text, int at, int step, bool by_word)
{
    const int length = static_cast<int>(text.size());
    if (!by_word || at + step < 0 || at + step > length)
        return at + step;
    if (step < 0) {
        const size_t word_end = text.find_last_not_of(' ', at - 1);
        return word_end == std::string::npos ? 0 : static_cast<int>(text.find_last_of(' ', word_end) + 1);
    }
    return static_cast<int>(std::min(text.find_first_not_of(' ', text.find(' ', at)), text.size()));
}

// ---- Other texts

// Without a caret, the one that had it last; on a label just opened, the first.
static std::optional<int> next_text(int step)
{
    const Elements& elements = g_open.document.elements();
    const int count = static_cast<int>(elements.size()), from = g_open.current_element;
    const auto takes_letters = [&](int index) { return index < count && canvas_takes_letters(elements[index]); };
    if (!g_canvas.caret_shown && takes_letters(from))
        return from;
    std::optional<int> found;  // the way back is the way on, almost to its end
    for (int i = 0, next = from; i < count && !(found && step > 0); ++i) {
        next = geo_next_text_like_element(g_open.scene(), next);
        if (next == from && found)
            break;
        if (takes_letters(next))
            found = next;
    }
    return found;
}

std::optional<int> canvas_line_beyond(const ElementRecord& text, int step)
{
    const POINT caret = canvas_caret_place(g_open.scene(), text, g_canvas.caret_index);
    return geo_find_line_beyond(g_open.scene(), g_open.current_element, step, caret.x, canvas_takes_letters);
}

static void go_to_line_beyond(const ElementRecord& text, int step)
{
    const Scene scene = g_open.scene();
    const POINT caret = canvas_caret_place(scene, text, g_canvas.caret_index);
    if (const auto next = canvas_line_beyond(text, step))
        canvas_place_caret(*next, canvas_caret_nearest(scene, scene.document.elements()[*next], caret));
}

static void go_to_next_edit_box(int step)
{
    const Elements& elements = g_open.document.elements();
    const int count = static_cast<int>(elements.size());
    if (count == 0)
        return;  // the form lies on other labels of the sheet
    for (int i = g_canvas.caret_shown ? 1 : 0; i <= count; ++i) {
        const int next = ((g_open.current_element + step * i) % count + count) % count;
        if (canvas_takes_letters(elements[next]))
            return canvas_place_caret(next, static_cast<int>(elements[next].text.size()));
    }
}

void canvas_go_to_next_text(int step)
{
    if (g_canvas.filling_in)
        return go_to_next_edit_box(step);
    const auto next = next_text(step);
    if (next && (*next != g_open.current_element || !g_canvas.caret_shown))
        canvas_place_caret(*next, static_cast<int>(g_open.document.elements()[*next].text.size()));
}

// ---- Keys

static bool is_ctrl_held() { return GetKeyState(VK_CONTROL) < 0; }

static void go_to_end_of_line_above(const ElementRecord& text)
{
    go_to_line_beyond(text, -1);
    const Elements& elements = g_open.document.elements();
    int last = g_open.current_element;  // in that line, such as a date behind its text
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)
        last = canvas_text_before(elements[i]) == last ? i : last;
    if (last != g_open.current_element && canvas_takes_letters(elements[last]))
        canvas_place_caret(last, 0);
    canvas_caret_key(VK_END);
}

// Where a whole line was deleted, before or behind the letters, those below come up. A text begun there goes.
static void close_gap(ElementRecord& text, int step)
{
    if (g_canvas.typed || text.is_edit_box())  // who holds the key only wants the letters to go
        return void(MessageBeep(MB_OK));
    const int from = g_open.current_element;
    const bool has_begun = text.text.empty();
    const View units = geo_view_to_read(geo_unit_view(g_open.document, g_open.view.orientation), text);
    LabelChange change;
    if (has_begun) {  // its middle is where it was clicked, so that no line there counts as beside it
        const POINT up = geo_label_direction(units, {0, -height_of(canvas_box_to_read(text)) / 2});
        geo_move_element(text, up.x, up.y);
    }
    const auto above = has_begun || step < 0 ? canvas_line_beyond(text, -1) : from;
    const auto below = has_begun || step > 0 ? canvas_line_beyond(text, 1) : from;
    if (!above || !below || !geo_close_gap(g_open.document, units, *above, *below))
        return void(MessageBeep(MB_OK));
    if (has_begun)
        go_to_end_of_line_above(g_open.document.elements()[from]);
    change.keep();
}

static void remove_letters(ElementRecord& text, int step, bool by_word)
{
    const int at = g_canvas.caret_index, end = place_beside(text.text, at, step, by_word);
    if (end < 0 || end > static_cast<int>(text.text.size()))
        return close_gap(text, step);
    std::string letters = text.text;
    letters.erase(std::min(at, end), std::abs(end - at));
    if (canvas_change_letters(text, std::move(letters)))
        canvas_show_caret_at(std::min(at, end));
}

// Words behind a symbol are a text of their own. When that is empty, the next ones take the place of the symbol.
static void erase_symbol_before(ElementRecord& words)
{
    const LOGFONTA font = words.font();
    const auto symbol = canvas_text_before(words);
    if (!symbol)
        return close_gap(words, -1);
    if (!canvas_takes_letters(g_open.document.elements()[*symbol]))
        return void(MessageBeep(MB_OK));
    canvas_place_caret(*symbol, static_cast<int>(g_open.document.elements()[*symbol].text.size()));
    remove_letters(*canvas_edited_text(), -1, false);
    if (ElementRecord& left = *canvas_edited_text(); left.text.empty()) {
        left.set_font(font);
        canvas_place_caret(g_open.current_element, 0);
    }
}

// The lines below come up again. That belongs to the step that has erased the letters.
static void close_line(const ElementRecord& text, const TextPlace& place)
{
    const bool goes_on = g_canvas.typed == undo_newest_step();
    const int line = g_open.current_element;
    LabelChange change;
    if (place.before_first_letter)
        g_open.document.elements() = *place.before_first_letter;
    else if (place.lines == 0)
        geo_close_line(g_open.document, geo_view_to_read(g_open.view, text), line);
    go_to_end_of_line_above(g_open.document.elements()[line]);
    change.keep(goes_on ? LabelChange::last_step : LabelChange::own_step);
}

void canvas_erase_back(bool by_word)
{
    ElementRecord* text = canvas_edited_text();
    if (!text)
        return;
    if (!text->text.empty())
        return remove_letters(*text, -1, by_word || is_ctrl_held());
    const TextPlace place = canvas_text_place();
    const bool was_there = place.lines == 0 && !text->is_edit_box() && !canvas_text_before(*text);
    if (!place.end_of_line_above && !(was_there && canvas_line_beyond(*text, -1)))
        return erase_symbol_before(*text);
    close_line(*text, place);
}

static std::optional<int> caret_target(WPARAM key, const std::string& text, int at)
{
    switch (key) {
    case VK_HOME:
        return 0;
    case VK_END:
        return static_cast<int>(text.size());
    case VK_LEFT:
        return place_beside(text, at, -1, is_ctrl_held());
    case VK_RIGHT:
        return place_beside(text, at, 1, is_ctrl_held());
    default:
        return std::nullopt;
    }
}

bool canvas_caret_key(WPARAM key)
{
    ElementRecord* text = canvas_edited_text();
    if (!text)
        return false;
    if (key == VK_DELETE) {
        remove_letters(*text, 1, is_ctrl_held());
        return true;
    }
    if (key == VK_UP || key == VK_DOWN) {
        go_to_line_beyond(*text, key == VK_UP ? -1 : 1);
        return true;
    }
    const auto target = caret_target(key, text->text, g_canvas.caret_index);
    if (!target)
        return false;
    if (*target < 0 || *target > static_cast<int>(text->text.size()))
        MessageBeep(MB_OK);
    else
        canvas_show_caret_at(*target);
    return true;
}
