#pragma once
#include <array>
#include <string>
#include <string_view>

// Two of five elements of each digit are wide.
inline constexpr std::array<std::string_view, 10> code25_widths = {"11331", "31113", "13113", "33111", "11313",
                                                                   "31311", "13311", "11133", "31131", "13131"};

// All bars and spaces of an interleaved code, which takes digits in pairs: one as bars, one as the spaces between
// them. Empty for an odd number of digits or other characters.
std::string code25_interleaved_widths(std::string_view digits);

// White modules follow the bars until the width, counted in modules, leaves 8 when divided by 32.
constexpr int padded_width(int position) { return (position + 24) / 32 * 32 + 8; }
