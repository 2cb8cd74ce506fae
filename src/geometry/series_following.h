#pragma once
#include "doc/document.h"

// What a change of one label means for the others of its series

// The others of each series that it has touched become like the changed one, each with its own number and group. Those
// that the change itself has reached stay as it made them. What stands beside a series follows as well where it stood
// alike. Lines that made room for other letters only do so where these have come, too; what a label has of its own then
// makes room there.
void ser_follow_change(const Document& before, Document& document);
// Other words are else meant for one label; those that are added to texts as a list gets its numbers are not.
void ser_take_words_along(const Document& before, Document& document);
