#pragma once
#include <windows.h>

#include <optional>

#include "doc/document.h"
#include "geometry/matching_size.h"

// What keys, clicks and menu commands do with the selected elements. Each is one step of undo.

void canvas_delete_selection();  // with a caret the letter behind it; locked ones stay
void canvas_maximize_element();  // the one selected, as large as the label or its work area allows

void canvas_make_same_size(int reference_element, SameSize in);
bool canvas_split_editbox_texts();               // makes texts of their captions; false: no edit box is selected
bool canvas_may_repeat(const Elements& copies);  // series do not on parts of a label: the user is told
bool canvas_paste_at_point(POINT point);         // puts the element clipboard down; canvas pixels
// ...where the user has clicked to type, or else where it was; on its own label below or beside what lies there
bool canvas_paste_as_new(std::optional<LabelPoint> begun = std::nullopt);

// Presses of keys in a row that change elements are one step of undo.
void canvas_change_by_key(Document changed);
// One unit in a direction of the screen. False: the selection would leave the label or its work area; it beeps.
bool canvas_nudge_selection(int right, int down);
