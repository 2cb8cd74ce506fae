#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "doc/element_kinds.h"

// The texts that month and register series print, one on each label.
struct TextList {
    std::string heading;
    std::vector<std::string> texts;
};
// By month, by two months, by quarter; registers from 2 to 200 parts, 1 to 25, 26 to 50
const std::vector<TextList>& ser_text_lists(ElementKind kind);
const TextList& ser_text_list(ElementKind kind, int list);

// What stands on the label while it is edited
enum SeriesAlignment : int16_t { series_left = 0, series_centred = 1, series_right = 2 };
std::string ser_build_placeholder(const TextList& list, int alignment);
