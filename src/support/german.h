#pragma once
#include <windows.h>

#include <string>
#include <string_view>

// For sorting, dates and numbers as Germans write them, whatever the system is set to
inline constexpr LCID german = MAKELCID(MAKELANGID(LANG_GERMAN, SUBLANG_GERMAN), SORT_DEFAULT);
inline int year_of_two_digits(int year) { return year + (year < 30 ? 2000 : 1900); }  // as Excel does
// Bytes that compare as compare_ignoring_case compares the texts, for long lists many times as fast
std::string german_sort_key(std::string_view text);
