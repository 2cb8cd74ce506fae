#pragma once
#include <string>

std::string text_roman_numeral(int number);

enum class OrdinalStyle { numbers, capitals, small_letters, roman };

// A text with the ordinal of its place (from 0) among so many: "  3. Kiwi" or "Kiwi  3.". Short ordinals are indented
// as far as the longest one of the list asks for.
std::string text_with_ordinal(const std::string& text, OrdinalStyle style, int place, int count, bool in_front);
