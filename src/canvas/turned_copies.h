#pragma once
#include "doc/document.h"

// A text or barcode that stands on its label upside down as well, to be read from both sides: on folded cards and key
// tags. Who corrects one of the two means both.

int canvas_find_turned_copy(const Document& document, int element);  // on the open label; -1: it has none

// On all labels, for what says something else than `before` or looks different. Both said the same when that was
// `begun`: while a text is typed, it may do so by chance. False: there was nothing to change.
bool canvas_change_turned_copies(const Document& begun, const Document& before, Document& document);
