#include "text/ordinals.h"

#include <algorithm>

std::string text_roman_numeral(int number)
{
    static constexpr struct {
        int value;
        const char* letters;
    } steps[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
                 {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string numeral;
    for (const auto& [value, letters] : steps)
        for (; number >= value; number -= value)
            numeral += letters;
    return numeral;
}

static std::string letters(char first, int place)
{
    constexpr int alphabet = 26, last_prefix = 4;  // after "EZ" comes "EA"
    const std::string letter(1, static_cast<char>(first + place % alphabet));
    if (place < alphabet)
        return letter;
    return static_cast<char>(first + std::min(place / alphabet - 1, last_prefix)) + letter;
}

static int digits(int number) { return static_cast<int>(std::to_string(number).size()); }

std::string text_with_ordinal(const std::string& text, OrdinalStyle style, int place, int count, bool in_front)
{
    constexpr int most_indent = 2, one_letter = 26;
    std::string ordinal;
    int indent = 0;
    switch (style) {
    case OrdinalStyle::numbers:
        ordinal = std::to_string(place + 1);
        indent = digits(count) - digits(place + 1);
        break;
    case OrdinalStyle::capitals:
    case OrdinalStyle::small_letters:
        ordinal = letters(style == OrdinalStyle::capitals ? 'A' : 'a', place);
        indent = count >= one_letter && place < one_letter;
        break;
    case OrdinalStyle::roman:
        ordinal = text_roman_numeral(place + 1);
        break;
    }
    indent = std::min(indent, most_indent);
    if (!in_front)
        return text + std::string(indent + 1, ' ') + ordinal + ".";
    return std::string(indent > 0 ? indent + 1 : 0, ' ') + ordinal + ". " + text;
}
