#pragma once
#include <set>
#include <vector>

#include "doc/document.h"

// The labels of a series are mostly meant to be alike but for their numbers. What stands beside the series on some of
// them only was added, or changed, after the others were made.
struct Standing {  // beside a series
    ElementRecord element;
    std::set<int> labels;  // that have it

    bool operator==(const Standing&) const = default;
};
struct ChangedLook {  // of a text where each label has words of its own
    ElementRecord text, as_others;

    bool operator==(const ChangedLook&) const = default;
};
struct UnevenLabels {
    std::set<int> labels;  // that are compared with each other
    std::vector<Standing> missing_elsewhere;
    std::vector<Standing> on_some;           // all else that not every label has
    int model;                               // a label whose changes may be meant for all
    std::vector<Standing> model_and_others;  // what it has there, and all that others have instead
    std::vector<ChangedLook> looks;          // of the model's own texts
    bool keep_colors = false;                // each label its own: only the model's words are meant for all

    bool has_model() const { return !model_and_others.empty() || !looks.empty(); }
};
// What most labels have is meant for all of them, and what only some have was added later. Labels that have
// something else instead were changed on purpose. But what was changed or deleted on the first one, where the series is
// designed, or changed on one while all others are alike, may be meant for all, whatever they have there.
// Where labels are lettered one by one, each in the same place, only what most of them have is compared, wherever it
// stands: it makes room for their own texts. So it is where several have a text of their own over the blank of most.
//
// Series that follow each other on the sheet are compared together while there is one lettering for all; else each is a
// group for itself, such as the plants of a seed order, or one of which all labels are coloured and none of another.
//
// Without a series only what a single label has instead of all others is told, or of those of its kind where several
// lie on the sheet, such as the cards of two persons. These are known by the edition of their copies. What it has more
// is told where all were copied from one.
//
// Copies may be coloured each in its own way and else be one drawing, as the parts of a series. The words of a single
// one may be meant for all of them.
//
// Where each label has a name of its own, all of these look alike. A single one that does not is told, too.
std::vector<UnevenLabels> geo_find_uneven(const Document& sheet);
// What is missing comes to all labels of the series, or they take the changes of the model. The looks of its own
// texts are left to canvas/kept_contents.h.
void geo_make_even(Document& sheet, const UnevenLabels& uneven);
