#pragma once
#include <cstdint>
#include <string>

constexpr size_t longest_series_number = 12;  // when typed

// A number as it is printed, with zeros in front, counted on. It gets longer when it needs more digits. A smaller one
// keeps its width when it has zeros in front, from 8 digits on or when that is asked for. What is no number stays as it
// is.
std::string ser_count_on(const std::string& number, int64_t by, bool keep_width);
