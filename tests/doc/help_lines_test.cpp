#include "doc/help_lines.h"

#include <gtest/gtest.h>

#include "program.h"
#include "sample_document.h"
#include "support/files.h"
#include "support/gdi.h"

static std::array<LONG, 4> ends(const HelpLine& line, int orientation)
{
    View view;
    view.orientation = orientation;
    view.label_width_px = 302, view.label_height_px = 151;
    const HelpLineEnds ends = help_line_ends(line, view, {1000, 2000});
    return {ends.first.x - 1000, ends.first.y - 2000, ends.second.x - 1000, ends.second.y - 2000};
}

TEST(HelpLines, TurnWithTheWorkArea)
{
    const HelpLine across = {false, 0, false, 10, 0, 50}, down = {true, 0, false, 10, 20, 15};
    using Ends = std::array<LONG, 4>;
    EXPECT_EQ(ends(across, 0), (Ends{0, 38, 189, 38}));
    EXPECT_EQ(ends(down, 0), (Ends{76, 38, 76, 95}));
    EXPECT_EQ(ends(across, 180), (Ends{301, 112, 112, 112}));
    EXPECT_EQ(ends(across, 90), (Ends{112, 0, 112, 189}));
    EXPECT_EQ(ends(down, 90), (Ends{112, 76, 55, 76}));
    EXPECT_EQ(ends(across, 270), (Ends{38, 301, 38, 112}));
}

// A pixel of a printer can hardly be seen.
TEST(HelpLines, AreAsWideOnPaperAsOnTheScreen)
{
    Document document;
    document.help_lines = {{.color = RGB(0, 0, 255), .printed = true, .position = 10, .length = 50}};
    for (const auto& [target, pixels] : {std::pair(View::screen, 1), {View::printer, 6}}) {
        const PixelBitmap bitmap(400, 400);
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, bitmap.bitmap.get());
        PatBlt(dc, 0, 0, 400, 400, WHITENESS);
        View view;
        view.target = target, view.zoom = 1 / 6.25;  // 600 dots per inch
        view.label_width_px = view.label_height_px = 400;
        view_draw_help_lines(dc, document, view, {0, 0});
        GdiFlush();
        int marked = 0;
        for (int y = 0; y < 400; ++y)
            marked += bitmap.colour(200, y) == RGB(0, 0, 255);
        EXPECT_EQ(marked, pixels);
    }
}

TEST(HelpLinePresets, KeepLinesByTheirPlaceOnTheLabel)
{
    const TestFolder folder;
    Answers answers;
    Document d = sample_document();
    const std::vector<HelpLine> lines = d.help_lines;
    EXPECT_EQ(view_write_help_line_preset(nullptr, "Rand 2.5", d), PresetSaved::yes);
    EXPECT_EQ(view_list_help_line_presets(d.format), std::vector<std::string>{"Rand 2.5"});
    SheetFormat other;
    other.code = "aa";
    EXPECT_TRUE(view_list_help_line_presets(other).empty());

    d.help_lines.clear();
    d.format.surface_margin_x = d.format.surface_margin_y = 0;
    ASSERT_TRUE(view_read_help_line_preset("Rand 2.5", d));
    EXPECT_EQ(d.help_lines[0].position, lines[0].position - 3);
    EXPECT_EQ(d.help_lines[0].start, lines[0].start - 2);

    answers.questions = {Answer::no};
    EXPECT_EQ(view_write_help_line_preset(nullptr, "Rand 2.5", d), PresetSaved::refused);
    EXPECT_EQ(view_write_help_line_preset(nullptr, "..\\Rand", d), PresetSaved::no);
}

TEST(HelpLinePresets, DamagedPresetChangesNothing)
{
    const TestFolder folder;
    Document d = sample_document();
    ASSERT_EQ(view_write_help_line_preset(nullptr, "Rand", d), PresetSaved::yes);
    const std::string path = folder / "Hilfslinien\\Rand.vgh";
    const Bytes good = *read_file(path);
    EXPECT_EQ(good.size(), 14 + 20 * d.help_lines.size());
    Bytes cut = good, many = good;
    cut.pop_back();
    many.resize(14 + 20 * 101);
    many[12] = 101;
    for (const Bytes& bytes : {cut, many, Bytes{}}) {
        ASSERT_TRUE(write_file(path, bytes));
        EXPECT_FALSE(view_read_help_line_preset("Rand", d));
        EXPECT_EQ(d.help_lines, sample_document().help_lines);
    }
}
