#pragma once
#include <functional>

#include "doc/document.h"

// Running numbers, month and register series have an element on each label of the sheet, all with one link number.
bool ser_is_spread(const ElementRecord& element);
bool ser_has_series(const LabelPosition& label);
bool ser_is_same_series(const ElementRecord& a, const ElementRecord& b);
const ElementRecord* ser_find_in(const Elements& elements, const ElementRecord& series);  // nullptr: it is not there
bool ser_share_series(const Elements& label, const Elements& other);
int ser_count_labels(const Document& document, const ElementRecord& series);

// Groups are numbered on each label, so elements of two labels may be alike in different ones.
void ser_take_group_of(ElementRecord& element, const ElementRecord& other);
bool ser_is_alike(const ElementRecord& a, const ElementRecord& b);

// Gives new elements their origin. The copy of one on its own label is another element.
void doc_set_origins(Elements& label);
int doc_find_origin(int origin, const Elements& label);  // -1: nothing there comes from it
// Copies that come to another label belong to the edition of those that they are like. What was changed on a single
// label begins one with its first copy.
void doc_set_editions(Document& document, Elements& copies);

// Takes the others of its series away. Elements that are not spread have no others.
void canvas_delete_copies_on_labels(Document& document, const ElementRecord& element);

// Takes elements away; partners of paired fields find each other again.
void doc_remove_element(Elements& elements, int index);
void doc_remove_elements(Elements& elements, const std::function<bool(const ElementRecord&)>& goes);
