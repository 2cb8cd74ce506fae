#pragma once
#include <functional>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"

// For each element of the open label what stands for it on another one, or -1
std::vector<int> doc_find_counterparts(const Scene& units, const Elements& open, const Elements& label);

// At what the open label has been, the latest first
void doc_look_back(const Document& document, const std::function<void(const Elements& earlier)>& look);
