#pragma once
#include <windows.h>

#include <vector>

#include "doc/document.h"

// The user marks labels and parts on a map of the sheet. Then the element clipboard is copied onto them, or they are
// emptied.
enum class LabelChoice { copy, clear };
void doc_show_label_choice_dialog(HWND owner, LabelChoice purpose);

struct ChosenLabels {
    std::vector<bool> labels, parts;
};
// Whether something else stands on each of them where this would come, such as names or photos
bool doc_say_different_things(const Document& document, const ElementRecord& copy, const ChosenLabels& chosen);
// False: some had no room and got nothing; all others have theirs.
bool doc_copy_to_labels(Document& document, const Elements& copies, const ChosenLabels& chosen);
void doc_clear_labels(Document& document, const ChosenLabels& chosen);
