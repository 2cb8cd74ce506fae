#include "canvas/text_input.h"

#include <algorithm>
#include <functional>
#include <tuple>
#include <utility>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/caret_keys.h"
#include "canvas/double_click.h"
#include "canvas/keyboard.h"
#include "canvas/label_change.h"
#include "canvas/label_picture.h"
#include "canvas/mouse.h"
#include "canvas/new_element.h"
#include "canvas/text_click.h"
#include "canvas/text_place.h"
#include "canvas/turned_copies.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/selection.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "ui/main_window.h"
#include "ui/questions.h"

enum class Letters { go_to_caret, replace_text };

static bool insert(ElementRecord& text, const std::string& letters, Letters how = Letters::go_to_caret)
{
    const bool replace = how == Letters::replace_text;
    const int at = replace ? 0 : g_canvas.caret_index;
    std::string changed = replace ? "" : text.text;
    changed.insert(at, letters);
    if (changed.size() > max_text_length || !canvas_change_letters(text, std::move(changed)))
        return false;
    canvas_show_caret_at(at + static_cast<int>(letters.size()));
    return true;
}

static struct {
    int count = 0;         // since the status bar says why
    size_t end = 0;        // in the whole text that keeps them
    bool in_line = false;  // of their own, which nobody sees
} refused;

// The status bar says why, until a key works again.
static void refuse_letter()
{
    MessageBeep(MB_OK);
    if (g_canvas.at_edge)
        return;
    refused = {};
    g_canvas.at_edge =
        g_open.selection.empty() ? txt::passt_nicht_komplett_auf_die_11500 : txt::tippen_ersetzt_nur_texte;
    doc_show_again();
}

// A line without room for its first letter leaves them to the one above.
static const ElementRecord& keeper_of_refused(const ElementRecord& text)
{
    const bool is_below = text.text.empty() && canvas_text_place().end_of_line_above;
    const auto above = is_below ? canvas_line_beyond(text, -1) : std::nullopt;
    return above ? g_open.document.elements()[*above] : text;
}

static void keep_whole_text(const ElementRecord& text, const std::string& whole)
{
    ElementRecord cut = text;
    cut.set_whole_text(whole);
    doc_accepted_texts.erase(whole);
    for (Elements* label : doc_element_lists(g_open.document))
        for (ElementRecord& copy : *label)
            if (copy.origin == cut.origin && copy.text == cut.text)
                copy.typed = cut.typed;
}

// Who looks at his list does not see it.
static void refuse_and_keep(char letter)
{
    refuse_letter();
    const ElementRecord &typed = *canvas_edited_text(), &text = keeper_of_refused(typed);
    const bool is_below = &text != &typed, begins = refused.count == 0;
    std::string whole = begins && !is_below ? text.text + text.lines_without_room() : text.whole_text();
    if (begins) {
        whole.resize(whole.find_last_not_of('\n') + 1);
        refused.in_line = is_below || letter == '\n';
    }
    if (begins && is_below)
        whole += '\n';
    if (is_below || letter == '\n')
        refused.end = whole.size();
    else if (begins)
        refused.end = g_canvas.caret_index;
    if (text.text.empty() || whole.size() >= max_text_length || (letter == '\n' && whole.ends_with('\n')))
        return;
    whole.insert(refused.end++, 1, letter);
    ++refused.count;
    keep_whole_text(text, whole);
}

// In a line that was never taken they cost no letters of the one above.
static void erase_back(const ElementRecord& typed, bool by_word)
{
    if (!g_canvas.at_edge || refused.count == 0 || !refused.in_line)
        return canvas_erase_back(by_word);
    const ElementRecord& text = keeper_of_refused(typed);
    std::string whole = text.whole_text();
    whole.erase(--refused.end, 1);
    keep_whole_text(text, whole);
    if (--refused.count == 0)
        canvas_update_caret();
}

static void insert_letter(ElementRecord& text, char letter)
{
    if (g_canvas.at_edge || !insert(text, {letter}))
        refuse_and_keep(letter);
}

bool canvas_paste_line(const std::string& line)
{
    const Letters how = g_open.selection.empty() ? Letters::go_to_caret : Letters::replace_text;
    canvas_start_text_edit();
    ElementRecord* text = canvas_edited_text();
    if (text && insert(*text, line, how))
        return true;
    ui_error(g_canvas.canvas, doc_no_room_for(text_new_element(line)));
    return false;
}

// The place below a text, in its own direction
static void move_line_down(ElementRecord& text, int height_px)
{
    const int height = rounded(height_px * g_open.view.zoom);
    const POINT down = geo_get_turned_corners({0, 0}, {0, height}, text.angle)[2];
    text.left = text.left + down.x;
    text.top = text.top + down.y;
}

// Dates, years and symbols are put behind a text: the next line begins below that.
static const ElementRecord& first_in_row(const ElementRecord& text)
{
    const auto before = canvas_text_before(text);
    return before ? first_in_row(g_open.document.elements()[*before]) : text;
}

static void begin_next_line(const ElementRecord& text)
{
    const Scene scene = g_open.scene();
    const bool moves_on = text.text.empty();  // an empty line leaves nothing behind
    if (!moves_on && !doc_has_room_for())
        return;
    if (!moves_on)
        canvas_take_look_of_next_line(text);
    ElementRecord next = moves_on ? text : text_new_element("");
    const ElementRecord& first = first_in_row(text);
    next.move_to({first.left, first.top}), next.angle = text.angle;
    next.set_state(state_grouped, text.has_state(state_grouped)), next.group_number = text.group_number;
    move_line_down(next, std::max(geo_get_element_size(scene, first).cy, geo_get_element_size(scene, text).cy));
    ElementRecord small = next;  // the user may choose smaller letters for what stands below a large price
    small.set_letter_height(std::max(next.letter_height(), text_font_height(6)));
    if (!geo_stays_on_label(scene, text, small))
        return refuse_and_keep('\n');
    canvas_keep_visible(next);
    canvas_forget_place_begun(text);
    TextPlace place = &first == &text ? canvas_text_place() : TextPlace();
    place.lines += !moves_on;
    if (!moves_on || !place.end_of_line_above)
        place.end_of_line_above = std::max(canvas_box_to_read(first).bottom, canvas_box_to_read(text).bottom);
    place.begun = place.now = {next.left, next.top};
    place.before_first_letter.reset();
    Elements& elements = g_open.document.elements();
    if (moves_on)
        elements[g_open.current_element] = std::move(next);
    else
        elements.push_back(std::move(next));
    canvas_place_caret(moves_on ? g_open.current_element : static_cast<int>(elements.size()) - 1, 0, place);
}

// Several become one, where the first that is read stands. What stands upside down as well changes with it.
static void type_over_texts(char letter)
{
    const Scene scene = g_open.scene();
    const auto place_of = [&](int index) {
        const ElementRecord& text = scene.document.elements()[index];
        const RECT box = geo_get_exact_box(scene, text);
        return std::tuple(geo_add_orientation(scene.view, text.angle) != 0, box.top, box.left);
    };
    Selection others = g_open.selection;
    const int first = std::ranges::min(others, {}, place_of), copy = canvas_find_turned_copy(scene.document, first);
    std::erase_if(others, [&](int index) { return index == first || index == copy; });
    std::ranges::sort(others, std::greater());
    LabelChange change;
    canvas_place_caret(first, 0);
    if (!insert(*canvas_edited_text(), {letter}, Letters::replace_text))
        return refuse_letter();
    for (const int other : others) {
        doc_remove_element(g_open.document.elements(), other);
        g_open.current_element -= other < first;
    }
    change.keep_letter(LabelChange::own_step, {});
    g_canvas.typed = undo_newest_step();
}

// A selected text is replaced. On a picture or filled shape a text begins where it was clicked.
static void type_over_selection(char letter)
{
    const ElementRecord& selected = g_open.document.elements()[g_open.selection.front()];
    const bool is_ground = selected.has_picture() || (selected.is_drawn() && ShapeCode::of(selected).fill != fill_none);
    const auto takes_letters = [](int index) { return canvas_takes_letters(g_open.document.elements()[index]); };
    if (std::ranges::all_of(g_open.selection, takes_letters)) {
        type_over_texts(letter);
    } else if (g_open.selection.size() > 1) {
        refuse_letter();
    } else if (is_ground && geo_is_element_at(g_open.scene(), selected, g_canvas.clicked)) {
        if (!canvas_begin_text_by_click(g_canvas.clicked))
            return;
        insert_letter(*canvas_edited_text(), letter);
    } else if (!selected.has_font()) {
        refuse_letter();
    } else if (canvas_edit_command(selected) == 0) {
        ui_message(g_hwnd_main, txt::text_nicht_durch_tippen);  // such as months and database fields
    } else if (ui_ask_yes_no(g_hwnd_main, txt::moechten_sie_den_text_aendern, txt::text_32955)) {
        canvas_open_selected();  // bent texts and those in boxes change in their dialogs
    }
}

bool canvas_begin_line(POINT place, TextHold hold)
{
    const auto is_any = [](const ElementRecord&) { return true; };
    return !geo_find_element_at(g_open.scene(), place, is_any) && canvas_begin_text(place, hold);
}

bool canvas_begin_first_text()
{
    const auto before = canvas_line_of_label_before(g_open.view);
    if (g_canvas.filling_in || g_canvas.tool.is_armed() || !g_open.selection.empty() ||
        (!before && std::ranges::any_of(g_open.document.elements(), canvas_takes_letters)))
        return false;
    return before ? canvas_begin_line(before->place, before->hold)
                  : canvas_begin_line(canvas_first_line(g_open.view), {});
}

void canvas_type_character(char character)
{
    constexpr char backspace = '\b', tab = '\t', enter = '\r', delete_word = 127;
    const bool is_letter = static_cast<unsigned char>(character) >= ' ' && character != delete_word;
    if (character == backspace && canvas_take_press_back())
        return;
    if (character == tab || (g_canvas.filling_in && character == enter)) {
        const int step = GetKeyState(VK_SHIFT) < 0 ? -1 : 1;
        const bool selects = !g_open.selection.empty() || g_canvas.tool.mode == ToolMode::select;
        return selects && !g_canvas.filling_in ? canvas_select_next(step) : canvas_go_to_next_text(step);
    }
    if (is_letter || character == backspace || character == delete_word)
        canvas_go_on_in_dragged_text();
    if (!g_open.selection.empty() && !g_canvas.filling_in) {
        if (is_letter)
            type_over_selection(character);
        else if (character == enter && g_open.selection.size() == 1)
            canvas_open_selected();
        else
            MessageBeep(MB_OK);
        return;
    }
    if (is_letter && !canvas_edited_text())
        canvas_begin_first_text();
    ElementRecord* text = canvas_edited_text();
    if (text && is_letter)
        insert_letter(*text, character);
    else if (text && character == enter)
        begin_next_line(*text);
    else if (text && (character == backspace || character == delete_word))
        erase_back(*text, character == delete_word);
    else if (text)
        MessageBeep(MB_OK);
    else
        refuse_letter();  // nobody types on without hearing that nothing takes it
}
