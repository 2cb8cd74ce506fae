#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "doc/document.h"

// The text under edit, the current element. What is typed from the caret's coming to its going is one step of undo.

// A text that grows moves back to have room, and the lines written just before it with it. When letters go again, they
// return to where it was begun. One that was put in the middle stays there.
struct TextPlace {
    LabelPoint begun, now;
    bool in_middle = false;
    int lines = 0;                         // begun one after the other by Enter, this one the last; 0: it was there
    std::optional<int> end_of_line_above;  // as it is read, where Enter has begun the text
};
TextPlace canvas_text_place();
bool canvas_is_put_in_middle(int element);  // not a text that only comes past it while it is written
std::optional<LabelPoint> canvas_place_begun(const ElementRecord& text);  // of a line that had no room there
void canvas_forget_place_begun(const ElementRecord& text);                // a line below begins where it stands now
RECT canvas_box_to_read(const ElementRecord& text);

// A text without letters goes when the caret leaves it, be it for another one.
void canvas_place_caret(int element, int caret_index, std::optional<TextPlace> place = std::nullopt);
void canvas_start_text_edit();  // of the selected text, the caret at its start
void canvas_end_typing();

// False, and nothing has changed: the text would leave the label or its box.
bool canvas_change_letters(ElementRecord& text, std::string letters);
