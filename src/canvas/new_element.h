#pragma once
#include <optional>

#include "geometry/centring.h"
#include "geometry/selection_box.h"

// What dialogs put on the open label. Each is one step of undo; the element is selected then;
// a text put there while the user types has the caret behind it.

bool canvas_insert_element(ElementRecord element);  // false: the label is full, and the user was told
void canvas_change_element(int index, ElementRecord element);

// Copies on top of what is there; series among them become series of their own. The help lines of the originals do not
// hold them. They are selected then.
void canvas_insert_copies(Elements copies);
Selection canvas_add_copies(const Elements& copies);  // the same as a part of a larger change, which selects them

std::optional<int> canvas_typed_text();  // the text that is being typed, when there is one

// A year is more than its digits, and words in the font of a telephone or an ornament could not be read: behind these
// the user writes on in a text of its own, and in their place as he wrote before.
bool canvas_takes_words(const ElementRecord& text, const ElementRecord& words);
bool canvas_has_symbols(const ElementRecord& text);  // such as arrows: what is written next has letters again
std::optional<int> canvas_text_before(const ElementRecord& begun);  // behind which it was

// Puts what was made as it shall be seen where new elements begin: a text behind what is being typed, along the same
// line, others where that begins; else where the first text of a sheet is typed, pictures in the corner of the label or
// its work area. There it goes below or beside what is there already. What finds no room (false) lies a step beside a
// twin. That is one of its kind that begins at the same place: they would look like one.
bool canvas_place_new_element(ElementRecord& element);
constexpr int step_beside_twin = 10;
bool canvas_covers_twin(const ElementRecord& element);
LabelPoint canvas_free_place(SIZE size);  // where one of that size would go: for several together

struct FirstLine {
    POINT place;
    TextHold hold;       // names that the user has put into the middle stand there on each label
    ElementRecord text;  // the next one looks like it
};
// Addresses that are typed label by label begin at one place: that of the first line that this label still lacks.
// Nothing: it has texts of its own, or all of them.
std::optional<FirstLine> canvas_line_of_label_before(const View& view);
// Where that text was begun: it may have moved back since.
FirstLine canvas_line_of(Document label, const View& view, int text);
// The only photo of the label before that this one still lacks
std::optional<ElementRecord> canvas_photo_of_label_before();
// The line after this text looks like it. But names below large numbers stay small on each label that still lacks them,
// unless this number looks different.
void canvas_take_look_of_next_line(const ElementRecord& text);
// What stands in the line of another label or nearest to it, both as they are seen
std::optional<int> canvas_text_in_line(const Scene& label, const RECT& line);
POINT canvas_first_line(const View& view);  // else where the first text begins when nobody has clicked, as it is seen
LabelPoint canvas_first_place();            // the corner as it is seen, for several; see geo_leave_cut_corner
