#pragma once
#include <algorithm>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "doc/document.h"
#include "geometry/selection_box.h"
#include "text/text_look.h"

// What other labels of the sheet have of their own, such as a name, where the open one is copied to them.

struct ChosenLabels {
    std::vector<bool> labels, parts;
    bool become_like = false;  // the open one, which is copied as a whole
};

// As users read them: 1, 3–5
std::string doc_numbers_of(const std::set<int>& labels);

// What a label keeps of its own, by the copies that come there
struct OwnOnLabel {
    Selection contents;                            // a name, a photo or a gap stays, and the copy does not come
    std::vector<std::pair<int, LookTrait>> looks;  // of texts: the copy, or what stays, looks as the text did there

    bool keeps_look(int copy, LookTrait trait) const { return std::ranges::count(looks, std::pair(copy, trait)) > 0; }
};
// For each label, and behind the last one for any part. Empty where nothing stays: several all say the same, or what
// the open label once said, and look like it.
struct OwnContents : std::vector<OwnOnLabel> {
    using vector::vector;

    // Whether it shall go, unless all that stays is a look that was different before the latest changes. Who copies
    // again without a change may mean the look.
    bool is_asked = false;
};
OwnContents doc_find_own(const Document& document, const Elements& copies, const ChosenLabels& chosen);

// For the question whether that shall go: what it is, and what comes there whatever the user says
struct CopiedNames {
    std::vector<std::string> own, copied;
};
CopiedNames doc_name_copies(const Document& document, const Elements& copies, const ChosenLabels& chosen,
                            const OwnContents& own);

// The remark, with the name to be filled in, that tells one from another of the same name
int doc_find_difference(const ElementRecord& one, const ElementRecord& other);

// What was deleted on the open label goes from those that become like it, where all of them still have it. Gives its
// names.
std::vector<std::string> doc_remove_deleted(Document& document, const ChosenLabels& chosen);

// Before the whole open label comes there, or a line of another article would stay on it. Single copies leave the rest.
void doc_remove_own(Document& document, const ChosenLabels& chosen);
