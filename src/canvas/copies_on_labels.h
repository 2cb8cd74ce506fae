#pragma once
#include "canvas/own_contents.h"
#include "doc/document.h"

// Elements of the open label come to others of its sheet, where they replace what they have been copied to before.

// False: some had no room and got nothing; all others have theirs. What stays there adapts to the copies, see
// canvas/kept_contents.h; texts that have no room for the new letters can be named.
bool doc_copy_to_labels(Document& document, Elements copies, const ChosenLabels& chosen, const OwnContents& own = {},
                        std::vector<std::string>* lacking_room = nullptr);
void doc_clear_labels(Document& document, const ChosenLabels& chosen);
