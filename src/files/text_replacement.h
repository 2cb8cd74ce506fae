#pragma once
#include <span>
#include <string>

#include "doc/document.h"
#include "files/change_files.h"

// A text that takes the place of another one on stored labels: in years, or in texts, also those in a form.
struct TextReplacement {
    std::string from = {}, to = {};
    ElementKind kind = ElementKind::text;
    // The element says nothing else. Otherwise its first such part is replaced that is not in the new text already.
    bool whole = false;
    bool match_case = false;
};

bool file_holds_text(const ElementRecord& element, const TextReplacement& replacement);
// False: nothing was replaced. An element whose text would become too long stays as it is.
bool file_replace_text(ElementRecord& element, const TextReplacement& replacement);

// The same for all elements of some labels, or of all labels and parts. Centred ones stay in the middle.
Change file_replace_on_labels(Document& document, std::span<const int> labels, const TextReplacement& replacement);
Change file_replace_everywhere(Document& document, const TextReplacement& replacement);
