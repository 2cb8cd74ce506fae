#include "text/text_metrics.h"

#include <gtest/gtest.h>

static ElementRecord text_element(const std::string& text, int font_height)
{
    ElementRecord element;
    element.kind = ElementKind::text;
    element.face_name = "Arial";
    element.font_height = font_height;
    element.text = text;
    return element;
}

TEST(TextMetrics, AdvancesHoldTheSpacingOfTheElement)
{
    text_measure_by([](const LOGFONTA&) {
        FontMetrics font;
        font.widths['a'] = 10, font.widths[static_cast<unsigned char>('ä')] = 12;
        return font;
    });
    ElementRecord element = text_element("aäa", -40);
    element.letter_spacing = 3, element.first_char_offset = 5;
    EXPECT_EQ(text_char_advances(element), (std::vector<int>{13, 12 + 3 + 5, 10}));
    element.text = "a";
    EXPECT_EQ(text_char_advances(element), std::vector<int>{10});
    element.text.clear();
    EXPECT_TRUE(text_char_advances(element).empty());
    text_measure_by(nullptr);
}

TEST(TextMetrics, LinesThroughAndBelowTheTextChangeNoWidth)
{
    ElementRecord plain = text_element("Äpfel", -100), lined = plain;
    lined.underline = lined.strike_out = 1;
    EXPECT_EQ(text_char_advances(plain), text_char_advances(lined));
    ElementRecord larger = text_element("Äpfel", -200);
    EXPECT_NEAR(text_select_element_font(larger).width('m'), 2 * text_select_element_font(plain).width('m'), 1);
    EXPECT_GT(text_select_element_font(plain).cell_height, 100);
}

TEST(TextMetrics, KnowsTheInstalledFonts)
{
    EXPECT_EQ(text_find_font("Tahoma"), ANSI_CHARSET);
    EXPECT_EQ(text_find_font("tahoma"), ANSI_CHARSET);
    EXPECT_EQ(text_find_font("Wingdings"), SYMBOL_CHARSET);
    EXPECT_FALSE(text_font_exists("Gibt es nicht"));
    EXPECT_FALSE(text_font_exists(""));
}

TEST(TextMetrics, NewTextsAreLargerOnBannersAndSmallViews)
{
    const struct {
        std::string format;
        double zoom;
        int height;
    } cases[] = {{"A1", 1, -42}, {"A1", 1.5, -75}, {"A1", 0.5, -42}, {"°°", 1, -833}};
    for (const auto& c : cases) {
        text_measure_default_font(c.format, c.zoom);
        EXPECT_EQ(g_text_font.lfHeight, c.height) << c.format << c.zoom;
        EXPECT_STREQ(g_text_font.lfFaceName, "Arial");
    }
}
