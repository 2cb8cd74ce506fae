#include "support/text.h"

#include <gtest/gtest.h>

#include <algorithm>

TEST(Text, CaseKnowsUmlauts)
{
    EXPECT_EQ(upper(std::string("Straße, häßlich öÿš÷")), "STRAßE, HÄßLICH ÖŸŠ÷");
    EXPECT_EQ(lower(std::string("ÄÖÜ×Ž")), "äöü×ž");
    EXPECT_TRUE(equal_ignoring_case("ÜBUNG", "übung"));
    EXPECT_FALSE(equal_ignoring_case("Übung", "Ubung"));
    EXPECT_TRUE(contains_ignoring_case("Große Übung", "ÜB"));
}

TEST(Text, UmlautsStandBesideTheirLettersInTheAlphabet)
{
    std::vector<std::string> words = {"Zucker", "Öl", "apfel", "Straße", "Äpfel", "", "Paprika", "Strasse 2", "Obst"};
    std::ranges::sort(words, [](const auto& a, const auto& b) { return compare_ignoring_case(a, b) < 0; });
    EXPECT_EQ(words, (std::vector<std::string>{"", "apfel", "Äpfel", "Obst", "Öl", "Paprika", "Straße", "Strasse 2",
                                               "Zucker"}));
    EXPECT_EQ(compare_ignoring_case("ÄPFEL", "äpfel"), 0);
}

TEST(Text, ValuesTakeTheirPlacesInAPattern)
{
    EXPECT_EQ(fill_in("Die Datei %s ist nicht vorhanden !", {"100%d.ds"}), "Die Datei 100%d.ds ist nicht vorhanden !");
    EXPECT_EQ(fill_in("%d von %3.1f, 50 %% und %s", {"1", "2"}), "1 von 2, 50 % und %s");
    EXPECT_EQ(fill_in("50 % sicher", {"x"}), "50 % sicher");
}

TEST(Text, DecimalsTakeCommaAndPoint)
{
    EXPECT_EQ(decimal_value("12,5"), 12.5);
    EXPECT_EQ(decimal_value(" 12.5 mm"), 12.5);
    EXPECT_EQ(decimal_value("1e999"), 0);
    EXPECT_EQ(decimal_text(12.345, 1), "12.3");
    EXPECT_EQ(shown_decimal(12.345, 1), "12,3");
    EXPECT_EQ(shown_decimal(100.04, 1), "100");
    EXPECT_EQ(shown_decimal(-0.04, 1), "0");
}

TEST(Text, WideAndBack)
{
    EXPECT_EQ(to_wide("5 € für Öl"), L"5 \u20AC f\u00FCr \u00D6l");
    EXPECT_EQ(from_wide(L"5 \u20AC f\u00FCr \u4E2D"), "5 € für ?");
}
