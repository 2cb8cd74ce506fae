#include "canvas/text_input.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>
#include <utility>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/double_click.h"
#include "canvas/keyboard.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "canvas/text_click.h"
#include "canvas/view_aids.h"
#include "doc/document_operations.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/next_element.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/selection.h"
#include "geometry/stacking.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"
#include "text/new_text.h"
#include "ui/main_window.h"
#include "ui/questions.h"

static TextPlace place_under_edit;
static bool erasing;  // the last change took letters away

static RECT box_to_read(const ElementRecord& text)
{
    const View units = geo_view_to_read(geo_unit_view(g_open.document, g_open.view.orientation), text);
    return geo_get_exact_box({g_open.document, units}, text);
}

static LabelPoint corner_of(const ElementRecord& text) { return {text.left, text.top}; }

static bool is_put_in_middle(int element)  // not a text that only comes past it while it is written
{
    const ElementRecord& text = g_open.document.elements()[element];
    const View view = geo_view_to_read(g_open.view, text);
    return !text.text.empty() && !text.is_edit_box() && geo_stands_in_middle({g_open.document, view}, element);
}

static TextPlace present_place(const ElementRecord& text)  // of the one under edit
{
    TextPlace place = place_under_edit;
    if (const LabelPoint now = corner_of(text); now != place.now) {  // something else has moved it since
        place.begun = place.now = now;
        place.in_middle = is_put_in_middle(g_open.current_element);
    }
    return place;
}

void canvas_place_caret(int element, int caret_index, std::optional<LabelPoint> begun)
{
    g_open.selection.clear();
    g_open.current_element = element;
    const ElementRecord& text = g_open.document.elements()[element];
    text_take_look_of(text);  // the next line goes on like this
    g_canvas.tool = {ToolMode::type_text};
    g_canvas.caret_shown = true;
    g_canvas.typed.reset();
    const LabelPoint now = corner_of(text);
    place_under_edit = {begun.value_or(now), now, !begun && is_put_in_middle(element), text.text.empty(), {}};
    canvas_show_caret_at(caret_index);
}

void canvas_remove_caret()
{
    if (!g_canvas.caret_shown)
        return;
    g_canvas.caret_shown = false;
    canvas_update_caret();
    if (g_canvas.typed)
        doc_show_again();  // the overview of the sheet follows only now
    g_canvas.typed.reset();
}

static void edit(int element, int caret_index)
{
    canvas_place_caret(element, caret_index);
    doc_show_again();
}

void canvas_start_text_edit()
{
    if (g_open.selection.size() != 1)
        return;
    const int index = g_open.selection.front();
    if (canvas_takes_letters(g_open.document.elements()[index]))
        edit(index, 0);
}

std::optional<Typing> canvas_present_typing()
{
    const ElementRecord* text = canvas_edited_text();
    if (!text)
        return std::nullopt;
    return Typing{*text,
                  present_place(*text),
                  g_open.current_element,
                  g_canvas.caret_index,
                  g_open.document.elements(),
                  g_open.document.format.code};
}

void canvas_go_on_typing(const Typing& typing)
{
    if (g_canvas.caret_shown)
        return canvas_update_caret();
    if (g_canvas.gesture || g_canvas.take_text || g_canvas.tool.is_armed() || !g_open.selection.empty())
        return;
    Elements& elements = g_open.document.elements();
    const int count = static_cast<int>(elements.size());
    const auto is_there = [&](int index) {
        return index < count && canvas_takes_letters(elements[index]) && elements[index].text == typing.text.text;
    };
    const auto go_on_in = [&](int index) {
        edit(index, typing.caret_index);
        if (elements == typing.elements)
            place_under_edit = typing.place;
    };
    if (is_there(typing.element))
        return go_on_in(typing.element);
    const bool was_dropped = typing.text.kind == ElementKind::text && typing.text.text.empty() &&
                             elements.size() + 1 == typing.elements.size() &&
                             g_open.document.format.code == typing.format_code;
    if (!was_dropped)
        return;
    elements.push_back(typing.text);
    go_on_in(count);
}

// Texts whose letters one state has more often than another
static Selection texts_missing_in(const Elements& other, const Elements& state)
{
    const auto count_in = [](const Elements& elements, const std::string& text) {
        return std::ranges::count(elements, text, &ElementRecord::text);
    };
    Selection missing;
    for (int i = 0; i < static_cast<int>(state.size()); ++i)
        if (canvas_takes_letters(state[i]) && count_in(state, state[i].text) > count_in(other, state[i].text))
            missing.push_back(i);
    return missing;
}

void canvas_type_after_step(const Typing& typing)
{
    Elements& elements = g_open.document.elements();
    const int count = static_cast<int>(elements.size());
    const auto is_same = [&](const ElementRecord& text) {
        return canvas_takes_letters(text) &&
               (text.text == typing.text.text || (text.left == typing.text.left && text.top == typing.text.top));
    };
    Elements before = typing.elements;
    if (typing.text.text.empty()) {
        if (!typing.text.is_edit_box())
            before.erase(before.begin() + typing.element);
        if (const Selection brought = texts_missing_in(before, elements); !brought.empty())
            return edit(brought.back(), static_cast<int>(elements[brought.back()].text.size()));
    }
    if (typing.element < count && is_same(elements[typing.element])) {
        const int behind_caret = static_cast<int>(typing.text.text.size()) - typing.caret_index;  // these stay
        return edit(typing.element, std::max(static_cast<int>(elements[typing.element].text.size()) - behind_caret, 0));
    }
    if (g_canvas.filling_in || !doc_has_room_for())
        return;
    const Selection taken = texts_missing_in(elements, before);
    const bool is_typed_line = taken.empty() || before[taken.front()] == typing.text;
    elements.push_back(is_typed_line ? typing.text : before[taken.front()]);
    const bool in_middle = is_typed_line ? typing.place.in_middle : is_put_in_middle(count);
    elements.back().text.clear();
    const int lines = is_typed_line ? typing.place.lines : 1;
    if (lines > 1)  // those above are back there, too
        elements.back().move_to(typing.place.begun);
    const int top = box_to_read(elements.back()).top;
    edit(count, 0);
    place_under_edit.in_middle = in_middle, place_under_edit.lines = lines;
    place_under_edit.end_of_line_above = top;  // the next line may have come back to where it was
}

// ---- Changes of the text

static bool is_ctrl_held() { return GetKeyState(VK_CONTROL) < 0; }

// More than its box holds could neither be seen nor printed.
static bool has_room_in_box(const Scene& scene, const ElementRecord& before, const ElementRecord& changed)
{
    const int box = cut(changed.box_width / scene.view.zoom);
    return !changed.is_edit_box() ||
           geo_measure_char_advances(scene, changed) <= std::max(box, geo_measure_char_advances(scene, before));
}

static void move_lines_above(LabelPoint from, LabelPoint to)
{
    Elements& elements = g_open.document.elements();
    const int current = g_open.current_element;
    for (int line = std::max(current - place_under_edit.lines + 1, 0); line < current; ++line)
        geo_move_element(elements[line], to.x - from.x, to.y - from.y);
}

// False, and nothing has changed: the text would leave the label or its box.
static bool change_text(ElementRecord& text, std::string letters)
{
    const Scene scene = g_open.scene();
    TextPlace place = present_place(text);
    ElementRecord changed = text;
    changed.text = std::move(letters);
    changed.move_to(place.begun);
    if (place.in_middle)
        geo_put_in_middle({scene.document, geo_view_to_read(scene.view, text)}, changed);
    const bool has_room =
        view_settle_text(scene, g_open.current_element, scene.document, changed, TextStays::as_placed) ||
        geo_bring_onto_label(scene, text, changed);
    if (!has_room || !has_room_in_box(scene, text, changed))
        return false;
    const LabelPoint before = std::exchange(place.now, corner_of(changed));
    const bool moves_lines = place.now != before && !place.in_middle && place.lines > 1;
    if (place.in_middle)
        place.begun = place.now;

    RECT area = geo_unite(geo_get_element_view_box(scene, text), geo_get_element_view_box(scene, changed));
    InflateRect(&area, 8, 8);  // letters reach beyond their cells
    if (moves_lines)
        GetClientRect(g_canvas.canvas, &area);
    const bool was_erasing = std::exchange(erasing, changed.text.size() < text.text.size());
    const bool goes_on = g_canvas.typed == undo_newest_step() &&  // the text may have got another font since
                         (was_erasing || !erasing);               // who erases too much gets all of it back
    LabelChange change;
    text = std::move(changed);
    if (moves_lines)
        move_lines_above(before, place.now);
    if (place.end_of_line_above && !geo_make_room_for_line(g_open.document, geo_view_to_read(scene.view, text),
                                                           g_open.current_element, *place.end_of_line_above))
        return false;
    place_under_edit = place;
    change.keep_letter(goes_on ? LabelChange::last_step : LabelChange::own_step, area);
    g_canvas.typed = undo_newest_step();
    return true;
}

static bool insert(ElementRecord& text, const std::string& letters)
{
    const int at = g_canvas.caret_index;
    std::string changed = text.text;
    changed.insert(at, letters);
    if (changed.size() > max_text_length || !change_text(text, std::move(changed)))
        return false;
    canvas_show_caret_at(at + static_cast<int>(letters.size()));
    return true;
}

// The status bar says why, until a key works again.
static void refuse_letter()
{
    MessageBeep(MB_OK);
    if (!std::exchange(g_canvas.at_edge, true))
        doc_show_again();
}

static void insert_letter(ElementRecord& text, char letter)
{
    if (g_canvas.at_edge || !insert(text, {letter}))
        refuse_letter();
}

void canvas_paste_at_caret(const std::string& line)
{
    if (ElementRecord* text = canvas_edited_text(); text && !insert(*text, line))
        ui_error(g_canvas.canvas, txt::passt_nicht_komplett_auf_die_11500);
}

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

static void remove_letters(ElementRecord& text, int step, bool by_word)
{
    const int at = g_canvas.caret_index, end = place_beside(text.text, at, step, by_word);
    if (end < 0 || end > static_cast<int>(text.text.size())) {
        MessageBeep(MB_OK);
        return;
    }
    std::string letters = text.text;
    letters.erase(std::min(at, end), std::abs(end - at));
    change_text(text, std::move(letters));
    canvas_show_caret_at(std::min(at, end));
}

// The place below a text, in its own direction
static void move_line_down(ElementRecord& text, int height_px)
{
    const int height = rounded(height_px * g_open.view.zoom);
    const POINT down = geo_get_turned_corners({0, 0}, {0, height}, text.angle)[2];
    text.left = text.left + down.x;
    text.top = text.top + down.y;
}

static void begin_next_line(const ElementRecord& text)
{
    const Scene scene = g_open.scene();
    const bool moves_on = text.text.empty();  // an empty line leaves nothing behind
    if (!moves_on && !doc_has_room_for())
        return;
    ElementRecord next = moves_on ? text : text_new_element("");
    next.move_to(corner_of(text)), next.angle = text.angle;
    move_line_down(next, geo_get_element_size(scene, text).cy);
    if (!geo_stays_on_label(scene, text, next))
        return refuse_letter();
    TextPlace place = present_place(text);
    place.lines += !moves_on;
    if (!moves_on || !place.end_of_line_above)
        place.end_of_line_above = box_to_read(text).bottom;
    Elements& elements = g_open.document.elements();
    if (moves_on)
        elements[g_open.current_element] = std::move(next);
    else
        elements.push_back(std::move(next));
    edit(moves_on ? g_open.current_element : static_cast<int>(elements.size()) - 1, 0);
    place.begun = place.now = place_under_edit.now;
    place_under_edit = place;
}

// ---- Keys

// Without a caret, the one that had it last; on a label just opened, the first.
static std::optional<int> next_text()
{
    const Elements& elements = g_open.document.elements();
    int next = g_open.current_element;
    if (!g_canvas.caret_shown && next < static_cast<int>(elements.size()) && canvas_takes_letters(elements[next]))
        return next;
    for (size_t i = 0; i < elements.size(); ++i) {
        next = geo_next_text_like_element(g_open.scene(), next);
        if (next < static_cast<int>(elements.size()) && canvas_takes_letters(elements[next]))
            return next;
    }
    return std::nullopt;
}

static void go_to_text(int next, int caret_index)
{
    const Elements& elements = g_open.document.elements();
    const size_t count = elements.size();
    const int left = g_open.current_element;
    if (next != left)  // else it is the one to write in
        canvas_drop_empty_text();
    if (elements.size() < count && next > left)
        --next;
    edit(next, caret_index);
}

static void go_to_next_text()
{
    const auto next = next_text();
    if (next && (*next != g_open.current_element || !g_canvas.caret_shown))
        go_to_text(*next, static_cast<int>(g_open.document.elements()[*next].text.size()));
}

static void go_to_line_beyond(const ElementRecord& text, int step)
{
    const Scene scene = g_open.scene();
    const POINT caret = canvas_caret_place(scene, text, g_canvas.caret_index);
    const auto next = geo_find_line_beyond(scene, g_open.current_element, step, caret.x, canvas_takes_letters);
    if (!next)
        return;
    const ElementRecord& line = scene.document.elements()[*next];
    const auto distance = [&](int caret_index) {
        const POINT there = canvas_caret_place(scene, line, caret_index);
        return std::hypot(there.x - caret.x, there.y - caret.y);
    };
    const int length = static_cast<int>(line.text.size());
    go_to_text(*next, std::ranges::min(std::views::iota(0, length + 1), {}, distance));
}

// Behind an empty line that Enter has begun, the one above goes on.
static void take_back(ElementRecord& text, bool by_word)
{
    if (!text.text.empty() || !place_under_edit.end_of_line_above)
        return remove_letters(text, -1, by_word);
    go_to_line_beyond(text, -1);
    canvas_caret_key(VK_END);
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
            return edit(next, static_cast<int>(elements[next].text.size()));
    }
}

// A selected text is replaced. On a picture or filled shape a text begins where it was clicked.
static void type_over_selection(char letter)
{
    const ElementRecord& selected = g_open.document.elements()[g_open.selection.front()];
    if (selected.has_picture() || (selected.is_drawn() && ShapeCode::of(selected).fill != fill_none)) {
        if (!geo_is_element_at(g_open.scene(), selected, g_canvas.clicked) || !canvas_begin_text(g_canvas.clicked))
            return;
        insert_letter(*canvas_edited_text(), letter);
        return doc_show_again();  // the marks of the selection go
    }
    canvas_start_text_edit();
    ElementRecord* text = canvas_edited_text();
    if (text && change_text(*text, std::string(1, letter)))
        canvas_show_caret_at(1);
    else if (!text && selected.has_font() && canvas_edit_command(selected) == 0)
        ui_message(g_hwnd_main, txt::diese_funktion_wird_fuer_dieses_32508);  // such as months and database fields
    else if (!text && selected.has_font() &&
             ui_ask_yes_no(g_hwnd_main, txt::moechten_sie_den_text_aendern, txt::text_32955))
        canvas_open_selected();  // bent texts and those in boxes change in their dialogs
}

void canvas_begin_text_of_empty_label()
{
    if (g_canvas.filling_in || g_canvas.tool.is_armed() || !g_open.document.elements().empty())
        return;
    const View& view = g_open.view;
    const int width = view.shown_width_px(), height = view.shown_height_px();
    if (view.shape_code == shape_ring)
        canvas_begin_text({width / 5, height / 6});  // above the hole
    else
        canvas_begin_text({width / 10, height / (view.is_round() ? 2 : 10)});  // a disc has no corners
}

void canvas_type_character(char character)
{
    constexpr char backspace = '\b', tab = '\t', enter = '\r', delete_word = 127;
    const bool is_letter = static_cast<unsigned char>(character) >= ' ' && character != delete_word;
    if (character == backspace && canvas_take_press_back())
        return;
    if (g_canvas.filling_in && (character == tab || character == enter))
        return go_to_next_edit_box(GetKeyState(VK_SHIFT) < 0 ? -1 : 1);
    if (character == tab && (!g_open.selection.empty() || g_canvas.tool.mode == ToolMode::select))
        return canvas_select_next(GetKeyState(VK_SHIFT) < 0 ? -1 : 1);
    if (g_open.selection.size() == 1) {
        if (is_letter)
            type_over_selection(character);
        else if (character == enter)
            canvas_open_selected();
        else
            MessageBeep(MB_OK);
        return;
    }
    if (character == tab)
        return go_to_next_text();
    if (is_letter && !canvas_edited_text())
        canvas_begin_text_of_empty_label();
    ElementRecord* text = canvas_edited_text();
    if (text && is_letter)
        insert_letter(*text, character);
    else if (text && character == enter)
        begin_next_line(*text);
    else if (text && (character == backspace || character == delete_word))
        take_back(*text, character == delete_word || is_ctrl_held());
    else if (text)
        MessageBeep(MB_OK);
    else
        refuse_letter();  // nobody types on without hearing that nothing takes it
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
