#pragma once
#include <functional>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"

// For each element of the open label what stands for it on another one, or -1 (geometry/counterparts.h)
std::vector<int> doc_find_counterparts(const Scene& units, const Elements& open, const Elements& label);

// The same for copies of some of them, and which of the open label's elements these are
std::vector<int> doc_find_older_copies(const Scene& units, const Elements& copies, const Elements& label);
std::vector<int> doc_find_originals(const Elements& copies, const Elements& open);

const Elements& doc_open_label_in(const Document& earlier, const Document& document);  // empty: it was not there yet
// At what the open label has been, the latest first
void doc_look_back(const Document& document, const std::function<void(const Elements& earlier)>& look);
std::vector<const Elements*> doc_find_earlier(const Document& document);  // valid until the next step

// The open label before its latest changes, which a copy takes along: since the user last copied it, and what stands
// for an element on another label was last changed there. Empty if nothing has changed.
Elements doc_before_changes(const Document& document);
