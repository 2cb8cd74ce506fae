#pragma once
#include <windows.h>

#include <optional>
#include <string>

#include "doc/document.h"

// Typing on the label: the caret stands in the current element. What is typed from its coming to its going is one step
// of undo.

void canvas_type_character(char character);           // also Enter, Tab and Backspace
void canvas_paste_at_caret(const std::string& line);  // where it has no room the user is told
void canvas_begin_text_of_empty_label();              // who has no mouse cannot click first
bool canvas_caret_key(WPARAM key);                    // arrows, End, Home, Delete; false: there is no caret

// That text is under edit from now on; `begun`: where the user wants it, if it had no room there.
void canvas_place_caret(int element, int caret_index, std::optional<LabelPoint> begun = std::nullopt);
void canvas_start_text_edit();  // of the selected text, the caret at its start
void canvas_remove_caret();

// A text that grows moves back to have room, and the lines written just before it with it. When letters go again, they
// return to where it was begun. One that was put in the middle stays there.
struct TextPlace {
    LabelPoint begun, now;
    bool in_middle = false;
    int lines = 0;                         // begun one after the other by Enter, this one the last; 0: it was there
    std::optional<int> end_of_line_above;  // as it is read, where Enter has begun the text
};

// What is under edit, with the caret's place. Commands end typing, be it for a dialog that is then given up; afterwards
// it goes on, unless that text has changed or something else has begun.
struct Typing {
    ElementRecord text;
    TextPlace place;
    int element = 0, caret_index = 0;
    Elements elements;
    std::string format_code;
};
std::optional<Typing> canvas_present_typing();
void canvas_go_on_typing(const Typing& typing);

// After a step back or forward: there, even when all was taken back. A caret that stood on a free place goes to the
// text that the step brought, or to where the one began that it took; else the next letters would lie on other lines.
void canvas_type_after_step(const Typing& typing);
