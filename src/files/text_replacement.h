#pragma once
#include <windows.h>

#include <span>
#include <string>
#include <vector>

#include "doc/document.h"
#include "files/change_files.h"

// A text that takes the place of another one on stored labels: in years, or in texts, also those in a form.
struct TextReplacement {
    std::string from = {}, to = {};
    ElementKind kind = ElementKind::text;
    // The element says nothing else. Otherwise its first such part is replaced that is not in the new text already.
    bool whole = false;
    bool match_case = false;
    bool within_numbers = false;  // also 39,95 in 139,95
};

bool file_holds_text(const ElementRecord& element, const TextReplacement& replacement);
// False: nothing was replaced. An element whose text would become too long stays as it is.
bool file_replace_text(ElementRecord& element, const TextReplacement& replacement);

// The same for all elements of some labels, or of all labels and parts. Centred ones stay in the middle.
Change file_replace_on_labels(Document& document, std::span<const int> labels, const TextReplacement& replacement);
Change file_replace_everywhere(Document& document, const TextReplacement& replacement);

// For a `change` that makes this replacement: the user is asked whether it may change longer numbers, too, when the
// files have any that hold the old text. False: he has cancelled.
bool file_settle_numbers(HWND owner, const std::vector<FileToChange>& files, const DocumentChange& change,
                         TextReplacement& replacement);
