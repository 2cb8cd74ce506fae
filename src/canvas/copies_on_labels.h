#pragma once
#include "canvas/own_contents.h"
#include "doc/document.h"

// Elements of the open label come to others of its sheet, where they replace what they have been copied to before.

// False: some had no room and got nothing; all others have theirs. Own texts that stay take colour and font of the copy
// they are kept instead of, and its height, as far as these were the same on all labels. Others that looked like them
// there take on colour and font, too.
bool doc_copy_to_labels(Document& document, const Elements& copies, const ChosenLabels& chosen,
                        const OwnContents& own = {});
void doc_clear_labels(Document& document, const ChosenLabels& chosen);
