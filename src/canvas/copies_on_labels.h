#pragma once
#include "canvas/own_contents.h"
#include "doc/document.h"

// Elements of the open label come to others of its sheet, where they replace what they have been copied to before.

// False: some had no room and got nothing; all others have theirs. What stays there adapts to the copies, see
// canvas/kept_contents.h.
bool doc_copy_to_labels(Document& document, const Elements& copies, const ChosenLabels& chosen,
                        const OwnContents& own = {});
void doc_clear_labels(Document& document, const ChosenLabels& chosen);
