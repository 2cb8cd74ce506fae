#pragma once
#include <windows.h>

#include <memory>
#include <optional>
#include <string>

#include "doc/document.h"
#include "geometry/centring.h"

// The text under edit, the current element. What is typed from the caret's coming to its going is one step of undo.

// A text that grows moves back to have room, and the lines written just before it with it. When letters go again, they
// return to where it was begun. One that is held in the middle or at its end stays there.
struct TextPlace {
    LabelPoint begun, now;
    TextHold hold;                         // as it is read
    int lines = 0;                         // begun one after the other by Enter, this one the last; 0: it was there
    std::optional<int> end_of_line_above;  // as it is read, where Enter has begun the text
    std::shared_ptr<const Elements> before_first_letter = nullptr;  // for which others then made room
};
TextPlace canvas_text_place();
TextHold canvas_find_hold(int element);                   // not where a text only comes past while it is written
TextHold canvas_find_hold(const Scene& label, int text);  // nor where one begins that nobody has placed
std::optional<LabelPoint> canvas_place_begun(const ElementRecord& text);  // of a line that had no room there
void canvas_forget_place_begun(const ElementRecord& text);                // a line below begins where it stands now
RECT canvas_box_to_read(const ElementRecord& text);

// A text without letters goes when the caret leaves it, be it for another one.
void canvas_place_caret(int element, int caret_index, std::optional<TextPlace> place = std::nullopt);
void canvas_start_text_edit();        // of the selected text, the caret at its start
void canvas_go_on_in_dragged_text();  // where it was pressed; only when a drag has selected it
void canvas_end_typing();

// False, and nothing has changed: the text would leave the label or its box.
bool canvas_change_letters(ElementRecord& text, std::string letters);
