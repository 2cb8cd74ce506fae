#include "text/ordinals.h"

#include <gtest/gtest.h>

TEST(Ordinals, RomanNumerals)
{
    const std::pair<int, const char*> cases[] = {{4, "IV"},  {9, "IX"},   {14, "XIV"},       {40, "XL"},
                                                 {90, "XC"}, {400, "CD"}, {1994, "MCMXCIV"}, {0, ""}};
    for (const auto& [number, numeral] : cases)
        EXPECT_EQ(text_roman_numeral(number), numeral);
}

TEST(Ordinals, StandBeforeOrBehindTheTextAndAreIndented)
{
    using enum OrdinalStyle;
    struct {
        OrdinalStyle style;
        int place, count;
        const char *in_front, *behind;
    } cases[] = {{numbers, 0, 3, "1. Kiwi", "Kiwi 1."},        {numbers, 8, 12, "  9. Kiwi", "Kiwi  9."},
                 {numbers, 9, 12, "10. Kiwi", "Kiwi 10."},     {numbers, 4, 100, "   5. Kiwi", "Kiwi   5."},
                 {capitals, 2, 3, "C. Kiwi", "Kiwi C."},       {capitals, 25, 30, "  Z. Kiwi", "Kiwi  Z."},
                 {capitals, 26, 30, "AA. Kiwi", "Kiwi AA."},   {small_letters, 53, 60, "bb. Kiwi", "Kiwi bb."},
                 {capitals, 156, 200, "EA. Kiwi", "Kiwi EA."}, {roman, 8, 12, "IX. Kiwi", "Kiwi IX."}};
    for (const auto& c : cases) {
        EXPECT_EQ(text_with_ordinal("Kiwi", c.style, c.place, c.count, true), c.in_front);
        EXPECT_EQ(text_with_ordinal("Kiwi", c.style, c.place, c.count, false), c.behind);
    }
}
