#include "canvas/go_on_typing.h"

#include <algorithm>
#include <span>
#include <utility>

#include "canvas/canvas_state.h"
#include "canvas/caret.h"
#include "canvas/caret_keys.h"
#include "canvas/new_element.h"
#include "doc/document_operations.h"
#include "text/new_text.h"

std::optional<Typing> canvas_present_typing()
{
    const ElementRecord* text = canvas_edited_text();
    if (!text)
        return std::nullopt;
    return Typing{*text,           canvas_text_place(),    g_open.current_element, g_canvas.caret_index,
                  g_open.document, g_open.view.orientation};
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
        canvas_place_caret(index, typing.caret_index,
                           elements == typing.document.elements() ? std::optional(typing.place) : std::nullopt);
    };
    if (is_there(typing.element))
        return go_on_in(typing.element);
    const bool was_dropped = typing.text.has_only_begun() && elements.size() + 1 == typing.document.elements().size() &&
                             g_open.document.format.code == typing.document.format.code &&
                             g_open.view.orientation == typing.orientation;
    if (!was_dropped)
        return;
    elements.push_back(typing.text);
    go_on_in(count);
}

// Texts whose letters one state has more often than another. Of those that say the same the last ones are new.
static Selection texts_missing_in(const Elements& other, const Elements& state)
{
    const auto count_in = [](std::span<const ElementRecord> elements, const std::string& text) {
        return std::ranges::count(elements, text, &ElementRecord::text);
    };
    Selection missing;
    for (int i = 0; i < static_cast<int>(state.size()); ++i)
        if (canvas_takes_letters(state[i]) &&
            count_in(std::span(state).first(i + 1), state[i].text) > count_in(other, state[i].text))
            missing.push_back(i);
    return missing;
}

void canvas_type_after_step(Typing typing)
{
    Elements& elements = g_open.document.elements();
    const int count = static_cast<int>(elements.size()), label = g_open.document.current_label;
    if (std::exchange(typing.document.current_label, label) != label) {  // as from a free place of that one
        if (label >= std::ssize(typing.document.labels))
            return;
        Elements& there = typing.document.elements();
        if (texts_missing_in(there, elements).empty() && texts_missing_in(elements, there).empty())
            return canvas_go_to_next_text(1);
        typing.text = text_new_element("");
        typing.element = static_cast<int>(there.size()), typing.caret_index = 0;
        there.push_back(typing.text);
    }
    Elements before = typing.document.elements();
    if (typing.text.text.empty()) {
        if (!typing.text.is_edit_box())
            before.erase(before.begin() + typing.element);
        if (const Selection brought = texts_missing_in(before, elements); !brought.empty())
            return canvas_place_caret(brought.back(), static_cast<int>(elements[brought.back()].text.size()));
    }
    const auto is_same = [&](const ElementRecord& text) {  // a step may change its letters and so its place
        return canvas_takes_letters(text) && (elements.size() == before.size() || text.text == typing.text.text ||
                                              (text.left == typing.text.left && text.top == typing.text.top));
    };
    const auto unchanged = std::ranges::find(elements, typing.text);  // what came back may lie before it
    const int text = unchanged != elements.end() ? static_cast<int>(unchanged - elements.begin()) : typing.element;
    if (text < count && is_same(elements[text])) {
        const int behind_caret = static_cast<int>(typing.text.text.size()) - typing.caret_index;  // these stay
        return canvas_place_caret(text, std::max(static_cast<int>(elements[text].text.size()) - behind_caret, 0));
    }
    if (g_canvas.filling_in || g_open.view.orientation != typing.orientation || !doc_has_room_for())
        return;
    const Selection taken = texts_missing_in(elements, before);
    const bool is_typed_line = taken.empty() || before[taken.front()] == typing.text;
    elements.push_back(is_typed_line ? typing.text : before[taken.front()]);
    if (!canvas_takes_words(elements.back(), typing.text))
        elements.back().set_font(typing.text.font());
    const TextHold hold = is_typed_line ? typing.place.hold : canvas_find_hold(count);
    elements.back().text.clear();
    const int lines = is_typed_line ? typing.place.lines : 1;
    if (lines > 1)  // those above are back there, too
        elements.back().move_to(typing.place.begun);
    const ElementRecord& line = elements.back();
    const LabelPoint corner = {line.left, line.top};  // the next line may have come back to where this one was
    canvas_place_caret(count, 0, TextPlace{corner, corner, hold, lines, canvas_box_to_read(line).top});
}
