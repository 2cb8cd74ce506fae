#pragma once
#include <set>
#include <vector>

#include "doc/document.h"

// The labels of a series are mostly meant to be alike but for their numbers. What stands beside the series on some of
// them only was added, or changed, after the others were made.
struct UnevenElement {
    int label;  // the first that has it
    ElementRecord element;
};
struct UnevenLabels {
    std::set<int> labels;  // that are compared with each other
    std::vector<UnevenElement> missing_elsewhere;
    std::vector<UnevenElement> changed;  // on one label alone, or lettered one by one
    // Changed or deleted on the first one, where the series is designed: what it has there, and all that others have
    // instead.
    std::vector<UnevenElement> first_and_others;
};
// What most labels have is meant for all of them, and what only some have was added later. A label that has something
// else instead was changed on purpose, unless it is the first: its changes are meant for all, whatever they have there.
// Where labels are lettered one by one, each in the same place, only what most of them have is compared.
//
// Series that follow each other on the sheet are compared together while there is one lettering for all; else each is a
// group for itself, such as the plants of a seed order.
std::vector<UnevenLabels> geo_find_uneven(const Document& sheet);
// What is missing comes to all labels of the series, or they take the changes of the first.
void geo_make_even(Document& sheet, const UnevenLabels& uneven);
