#pragma once
#include <functional>
#include <vector>

#include "doc/document.h"

bool ser_stands_among(const Elements& elements, const ElementRecord& element);  // or its like, in whatever group

Elements ser_without_memo(Elements elements);  // the catalogue's mark, which is for one label alone

// What stands beside the series of a label, which go on by themselves; without the mark, too
Elements ser_without_series(Elements elements);

// What stands beside a series, and on which labels it is the same.
struct SeriesCompany {
    Elements elements;
    std::vector<int> labels;
};
std::vector<SeriesCompany> ser_find_companies(const Document& sheet, const std::function<bool(int label)>& has_series);
