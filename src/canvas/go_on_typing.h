#pragma once
#include <optional>

#include "canvas/text_place.h"

// What is under edit, with the caret's place. Commands end typing, be it for a dialog that is then given up; afterwards
// it goes on, unless that text has changed or something else has begun.
struct Typing {
    ElementRecord text;
    TextPlace place;
    int element = 0, caret_index = 0;
    Document document;
    int orientation = 0;  // a place where nothing stands yet is one to read from there: turned, letters would lie
};
std::optional<Typing> canvas_present_typing();
void canvas_go_on_typing(const Typing& typing);

// After a step back or forward: there, even when all was taken back. A caret that stood on a free place goes to the
// text that the step brought, or to where the one began that it took; else the next letters would lie on other lines.
// So it does on another label, when the step was about that one.
void canvas_type_after_step(Typing typing);
