#include "geometry/text_box_layout.h"

#include <gtest/gtest.h>

#include <numeric>

#include "fixed_font.h"
#include "sample_label.h"

// Letters of 10 x 20 dots; lines may be as wide as the box less 5 dots.
static std::vector<TextBoxLine> lay_out(std::string_view text, int layout, SIZE box = {50, 100})
{
    FontMetrics font;
    font.widths.fill(10);
    font.cell_height = 20;
    return textbox_lay_out(text, font, box, layout);
}

static std::string lines_of(const std::vector<TextBoxLine>& lines)
{
    std::string all;
    for (const TextBoxLine& line : lines)
        all += std::string(line.text) + "|";
    return all;
}

TEST(TextBoxLayout, BreaksLines)
{
    const struct {
        const char* text;
        int layout;
        const char* lines;
    } cases[] = {
        {"aa bb", box_wraps, "aa|bb|"},
        {"aa b cc", box_wraps, "aa b|cc|"},
        {"abcdefghi", box_wraps, "abcd|efgh|i|"},
        {"a\r\nb\nc", box_wraps, "a|b|c|"},
        {"a\r\n\r\nb", box_wraps, "a||b|"},
        {"aa bb cc", 0, "aa bb cc|"},
        {"aa\nbb", box_wraps | box_single_line, "aa|"},
        {"a b c d e f g h i j k l m n o p", box_wraps, "a b|c d|e f|g h|i j|"},
        {"", box_wraps, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(lines_of(lay_out(c.text, c.layout)), c.lines) << c.text;
}

TEST(TextBoxLayout, TabsReachToTheNextStop)
{
    const auto lines = lay_out("a\tb\t", box_wraps, {300, 100});
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_EQ(lines[0].advances, (std::vector<int>{10, 70, 10})) << "eight letters from stop to stop";
}

TEST(TextBoxLayout, ShowsWholeLinesOnly)
{
    const struct {
        int box_height;
        const char* lines;
    } cases[] = {{60, "a|b|c|"}, {56, "a|b|c|"}, {55, "a|b|"}, {40, "a|b|"}, {3, "a|"}};
    for (const auto& c : cases)
        EXPECT_EQ(lines_of(lay_out("a\nb\nc\nd", box_wraps, {50, c.box_height})), c.lines) << c.box_height;
}

TEST(TextBoxLayout, AlignsLinesAndBlock)
{
    const struct {
        int layout;
        POINT first, second;
    } cases[] = {{box_wraps, {0, 0}, {0, 20}},
                 {box_wraps | box_right, {25, 0}, {35, 20}},
                 {box_wraps | box_centre | box_middle, {12, 30}, {17, 50}},
                 {box_wraps | box_bottom, {0, 60}, {0, 80}}};
    for (const auto& c : cases) {
        const auto lines = lay_out("aa\nb", c.layout);
        EXPECT_EQ(lines[0].place.x, c.first.x) << c.layout;
        EXPECT_EQ(lines[0].place.y, c.first.y) << c.layout;
        EXPECT_EQ(lines[1].place.x, c.second.x) << c.layout;
        EXPECT_EQ(lines[1].place.y, c.second.y) << c.layout;
    }
}

TEST(TextBoxLayout, JustifiedLinesFillTheWidthButTheLastOfAParagraph)
{
    const auto lines = lay_out("aa b c ddddddd ee", box_wraps | box_justified, {92, 100});
    ASSERT_EQ(lines_of(lines), "aa b c|ddddddd|ee|");
    const auto width = [](const TextBoxLine& line) {
        return std::accumulate(line.advances.begin(), line.advances.end(), 0);
    };
    EXPECT_EQ(width(lines[0]), 87);
    EXPECT_EQ(lines[0].advances[2] + lines[0].advances[4], 2 * 10 + 27);
    EXPECT_EQ(width(lines[2]), 20);
    for (const char* text : {"aa bb c", "aa bb c\r\n\r\ndd"})  // 70 of 87 dots
        EXPECT_EQ(width(lay_out(text, box_wraps | box_justified, {92, 100})[0]), 70) << text;
}

TEST(TextBoxLayout, TellsWhichTextHasNoRoom)
{
    const FixedFont font;  // three letters in a line, and two lines
    ElementRecord box = element_at(ElementKind::text_box, 0, 0, 60, 64);
    box.set_box_layout(box_wraps);
    const struct {
        const char *text, *missing;
    } cases[] = {
        {"aaa bbb", ""},
        {"aaa bbb \r\n \r\n", ""},
        {"aaa bbb ccc ddd\r\neee", "ccc ddd"},
        {"aaa\r\nbbb bbb bbb bbb bbb bbb bbb bbb bbb bbb bbb bbb bbb", "bbb bbb bbb bbb bbb bbb bbb bbb bbb bbb ..."}};
    for (const auto& row : cases) {
        box.set_box_text(row.text);
        EXPECT_EQ(textbox_missing_words(box), row.missing) << row.text;
    }
}
