#include "doc/seen_help_line.h"

#include <gtest/gtest.h>

static SheetFormat format()  // a work surface of 100 x 60 mm
{
    SheetFormat format;
    format.label_width = 90, format.label_height = 54;
    format.surface_margin_x = 10, format.surface_margin_y = 6;
    return format;
}

TEST(SeenHelpLine, IsStoredAsItLiesOnTheUnturnedLabel)
{
    struct {
        int orientation;
        SeenHelpLine seen;
        HelpLine stored;
    } cases[] = {{0, {false, 10, 5, 20}, {.vertical = false, .position = 10, .start = 5, .length = 20}},
                 {180, {false, 10, 5, 20}, {.vertical = false, .position = 50, .start = 75, .length = 20}},
                 {90, {false, 10, 5, 20}, {.vertical = true, .position = 35, .start = 10, .length = 20}},
                 {270, {false, 10, 5, 20}, {.vertical = true, .position = 5, .start = 90, .length = 20}},
                 {90, {true, 10, 5, 20}, {.vertical = false, .position = 55, .start = 10, .length = 20}}};
    for (const auto& c : cases) {
        HelpLine line;
        help_line_place(line, c.seen, format(), c.orientation);
        EXPECT_EQ(line, c.stored) << c.orientation;
        const SeenHelpLine again = help_line_as_seen(line, format(), c.orientation);
        EXPECT_EQ(again.vertical, c.seen.vertical);
        EXPECT_EQ(again.from_top, c.seen.from_top) << c.orientation;
        EXPECT_EQ(again.from_left, c.seen.from_left) << c.orientation;
    }
}

TEST(SeenHelpLine, MustLieOnTheSurface)
{
    using enum HelpLineFault;
    struct {
        int orientation;
        SeenHelpLine seen;
        HelpLineFault fault;
    } cases[] = {{0, {false, 10, 60, 40.4}, none},  {0, {false, 10, 60, 40.6}, length},
                 {90, {false, 10, 30, 40}, length}, {90, {false, 90, 0, 60}, none},
                 {0, {false, 61, 0, 50}, from_top}, {0, {true, 0, 101, 50}, from_left},
                 {0, {true, 0, -1, 50}, from_left}, {0, {true, 0, 10, 0.5}, length}};
    for (const auto& c : cases)
        EXPECT_EQ(help_line_fault(c.seen, format(), c.orientation), c.fault);
}

TEST(SeenHelpLine, ElementsStayOnTheirLineWhenOthersAreRemoved)
{
    for (const int guide_variant : {-1, 0}) {  // labels for binder spines as well
        Document document;
        document.guide_variant = guide_variant;
        for (int i = 0; i < 5; ++i)
            document.help_lines.push_back({.position = static_cast<float>(i)});
        for (int16_t line = 0; line < 6; ++line) {  // the last one on a line between strips of the spine
            ElementRecord& element = document.labels[0].elements.emplace_back();
            element.help_line = line, element.help_line_align = on_help_line;
        }
        doc_remove_help_lines(document, {1, 2});
        ASSERT_EQ(document.help_lines.size(), 3u);
        const int expected[] = {0, -1, -1, 1, 2, 5};
        for (int i = 0; i < 6; ++i) {
            const ElementRecord& element = document.elements()[i];
            EXPECT_EQ(element.help_line_align ? element.help_line : -1, expected[i]) << guide_variant;
        }
        EXPECT_EQ(document.help_lines[1].position, 3);
    }
}
